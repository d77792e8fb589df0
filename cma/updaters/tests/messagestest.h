/*
 * Gives the message tests their common ground: short names for the modes, a fixture that starts
 * with the editor's state reset, and helpers that enter a mode, collect messages and read the edit
 * marks.
 */
#pragma once

#include "cma/models/additionalparametermodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

namespace CMA {

constexpr auto VoiceMode = StmcSrv::StateTyp_GeneralVoice;
constexpr auto PerformanceMode = StmcSrv::StateTyp_GeneralPerformance;
constexpr auto MultiMode = StmcSrv::StateTyp_GeneralMulti;
constexpr auto DemoMode = StmcSrv::StateTyp_GeneralDemo;

using Sent = std::vector<std::string>;

class MessagesTest : public BackEndTest {
protected:
    MessagesTest() {
        additional.initialize(true);
        bridge.takeMessages();
    }

    void enter(std::uint32_t mode) {
        assistant.changeState(mode, 0);
        forgetSent();
    }
    // Messages to the instrument and commands to the tone generator are collected separately, so
    // both have to be emptied.
    void forgetSent() {
        bridge.takeMessages();
        bridge.takeTgCommands();
    }
    // Address and data of each parameter change.
    Sent sent() {
        auto messages = bridge.takeMessages();
        for (auto& message : messages) {
            EXPECT_TRUE(message.starts_with("F0 7D 10 7F 0D ") && message.ends_with(" F7")) << message;
            // The head takes 15 characters and the end 3, so 18 go: of "F0 7D 10 7F 0D 00 00 00 05
            // F7" remains "00 00 00 05".
            message = message.substr(15, message.size() - 18);
        }
        return messages;
    }
    bool isPartEdited(int part) {
        // A program being compared has 2 here and doesn't count as edited.
        return additional.parts.getElement(static_cast<std::uint16_t>(part))
                   ->param8.value(ADD::PartParam8::ModeEditCompare) == 1;
    }
    bool isMultiEdited() { return additional.common.param8.value(ADD::CommonParam8::ModeEditCompare) == 1; }

    AdditionalParameterModel& additional = *assistant.getAdditionalModel();
};

} // namespace CMA
