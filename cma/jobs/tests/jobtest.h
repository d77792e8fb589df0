/*
 * Gives the tests of jobs a back end to send requests to, and the means to compare whole trees of
 * models. One function collects the bytes of a tree, another fills a tree with pseudo-random
 * values, and a third turns two collections into a text that is empty when they agree, so a failed
 * check names the bytes that changed. The fixture sends an event the way a client does and reads
 * the result from the reply.
 */
#pragma once

#include "cma/jobs/requests.h"
#include "cma/jobtools/jobtools.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "contsrv/configuration.h"

#include <random>

namespace CMA {

using JOB::Kind_Begin;
using JOB::Kind_End;
using JOB::Kind_Main;
using Byte = std::uint8_t;

inline constexpr Byte UserMsb = 0x3F;

// The bytes of all blocks below a node, by the block's place: "parts.3.param8".
using Values = std::map<std::string, std::vector<std::uint8_t>>;

inline void addValues(Values& values, ModelSrv::ModelPart& part, const std::string& place) {
    if (part.getClass() == ModelSrv::ModelPartClass_Part) {
        auto& bytes = values[place];
        bytes.resize(part.getMemorySize(ModelSrv::ModelPartIndex_All));
        part.serialize(bytes.data(), ModelSrv::ModelPartIndex_All);
        return;
    }
    for (auto* child : static_cast<ModelSrv::ModelNode&>(part).getChildParts()) {
        // A child whose name is null or empty goes by its id; otherwise such siblings would share
        // one place and overwrite each other's bytes.
        const auto* name = child->getName();
        addValues(values, *child, place + "." + (name && *name ? name : std::to_string(child->getId())));
    }
}

// "place[byte]: old new" for each that differs.
inline std::string differences(const Values& before, const Values& after) {
    // Goes by the places of `before`. `after` must have each of them with at least as many bytes,
    // and a place that only `after` has is not told. The values are taken as int because a byte
    // would be printed as a character.
    std::ostringstream text;
    for (const auto& [place, bytes] : before)
        for (std::size_t i = 0; i < bytes.size(); ++i)
            if (const int old = bytes[i], now = after.at(place)[i]; old != now)
                text << place << "[" << i << "]: " << old << " " << now << "\n";
    return text.str();
}

// Gives the parameters below a node other values, but for a voice's type.
inline void editAll(ModelSrv::ModelNode& node, std::minstd_rand& random) {
    for (auto* child : node.getChildParts()) {
        if (child->getClass() != ModelSrv::ModelPartClass_Part) {
            editAll(static_cast<ModelSrv::ModelNode&>(*child), random);
            continue;
        }
        if (std::string_view(child->getName()) == "type") continue;
        std::vector<std::uint8_t> values(child->getMemorySize(ModelSrv::ModelPartIndex_All));
        // The remainder keeps values within 0 to 127. The generator is passed on by reference, so
        // the blocks continue one sequence, and the same seed gives the same values again.
        for (auto& value : values) value = static_cast<std::uint8_t>(random() % 128);
        const auto size = static_cast<std::uint32_t>(values.size());
        child->setMemoryImage(values.data(), size, false, ModelSrv::ModelPartIndex_All);
    }
}

// Of a file in the content store.
inline std::vector<std::uint8_t> bytesOf(const std::string& path) {
    std::vector<std::uint8_t> bytes(ContSrv::File::filesize(path));
    ContSrv::File(path, ContSrv::OpenMode_Read)
        .fread(bytes.data(), 1, static_cast<std::uint32_t>(bytes.size()));
    return bytes;
}

// Two presets, which are there before the back end is: a voice and that of click type 0.
struct Presets {
    Presets() {
        write("voice.cfg", {{0x3F0003, "272:Grand", "grand.vce", 0, {}}});
        write("click_voice.cfg", {{0xFF0000, "0:Click", "click.vce", 0, {}}});
    }
    static void write(const std::string& file, std::vector<ContSrv::_ContentInfo> records) {
        ContSrv::Configuration(directory + file, ContSrv::OpenMode_Write).setContentInfo(std::move(records));
    }

    inline static const std::string directory = "/BackEndTest/Preset/contents/";
};

// Presets has to stay the first base: bases are constructed in the order they are listed, and the
// files must be written before BackEndTest is constructed.
class JobTest : protected Presets, public BackEndTest {
protected:
    static constexpr auto VoiceMode = StmcSrv::StateTyp_GeneralVoice;
    static constexpr auto PerformanceMode = StmcSrv::StateTyp_GeneralPerformance;
    static constexpr auto MultiMode = StmcSrv::StateTyp_GeneralMulti;

    JobTest() {
        multi.initialize(false);
        arpeggio.initialize(false, false, false);
    }

    void enter(std::uint32_t mode) { assistant.changeState(mode, StmcSrv::StateTyp_GeneralMain); }
    // What the job answers.
    template <typename... Items>
    std::uint32_t request(std::uint32_t eventType, JOB::Kind kind, Items... items) {
        // The argument is the kind as one byte, then the items, each in the size of its own type.
        // A byte has to be passed as Byte, since a plain 2 would be written as an int. Both
        // holders are rewound before they are read.
        EvtSrv::MemoryHolder arg;
        arg.write<std::uint8_t>(kind);
        (arg.write(items), ...);
        arg.rewind();
        EvtSrv::MemoryHolder reply;
        assistant.receiveMain("", eventType, &arg, &reply);
        reply.rewind();
        return reply.read<std::uint32_t>();
    }
    ModelParams<std::uint8_t>& additionalPart(std::uint16_t part) {
        return additional.parts.getElement(part)->param8;
    }
    std::uint8_t editState(std::uint16_t part) {
        return additionalPart(part).value(ADD::PartParam8::ModeEditCompare);
    }

    JobTools& tools = *assistant.getJobTools();
    AdditionalParameterModel& additional = *assistant.getAdditionalModel();
    MultiParameterModel& multi = *assistant.getMultiModel();
    ArpeggioParameterModel& arpeggio = *assistant.getArpeggioModel();
};

} // namespace CMA
