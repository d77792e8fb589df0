/*
 * Builds a complete parameter memory over a small model, for tests to write to and read from.
 * InstrumentMemory creates an InstrumentAssistant, which owns the model and registers each address
 * with the leaf, or the editor's own value, behind it. From then on get() and set() reach the
 * values by address. The model pointer that tests use belongs to the assistant and is good only
 * while that exists.
 */
#pragma once

#include "modelservice/modelserviceassistant.h"
#include "modelservice/modelserviceimemapi.h"
#include "modelservice/modelserviceqobject.h"
#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/modelsrv/modelleafstring.h"
#include "syssrv/modelsrv/modelnodearray.h"
#include "syssrv/tests/effectspec.h"

// A small instrument behind a parameter memory.
//
//   block 1, the master: volume (1 to 100), name, two tunings
//   block 2, the effects of 16 parts: type, depth (with texts), time (100 to 600, by position)
//   block 3, the editor: the part on the screen (0 to 15), kept by the memory
struct Instrument : ModelSrv::ModelRoot {
    struct Part : ModelSrv::ModelNode {
        using ModelNode::ModelNode;
        EffectSpec spec;
        ModelSrv::ModelParameters<std::uint16_t> effect{this, "effect", &spec};
    };

    using ModelRoot::ModelRoot;
    ~Instrument() override { stop(true); }

    ModelSrv::ModelLeafLimit<std::uint8_t, 1, 100> volume{this, "volume"};
    ModelSrv::ModelLeafString<8> name{this, "name"};
    ModelSrv::ModelLeaves<std::uint8_t, 2> tuning{this, "tuning"};
    ModelSrv::ModelNodeArray<Part, 16> parts{this, nullptr, 16};
};

class InstrumentAssistant final : public ModelServiceAssistant {
public:
    explicit InstrumentAssistant(ModelServiceIMemAPI* memAPI) : ModelServiceAssistant(memAPI) {
        model.setName("Synth");
        model.start(false);
    }

    void registerParameterNames() override {
        ModelServiceIMemAPI& memory = *memapi();
        // The numbers are block, parameter and index, then come the node and the element in it:
        // kTuning1 and kTuning2 share one node as elements 0 and 1.
        memory.addAssistantMap("kMaster", "kVolume", 1, 1, 0, &model.volume, 0);
        memory.addAssistantMap("kMaster", "kName", 1, 2, 0, &model.name, 0);
        memory.addAssistantMap("kMaster", "kTuning1", 1, 3, 0, &model.tuning, 0);
        memory.addAssistantMap("kMaster", "kTuning2", 1, 4, 0, &model.tuning, 1);
        // The part is the index of the address. The time of part 5 is block 2, parameter 3, index
        // 5, and leads to element 2 of that part's effect.
        for (std::int16_t part = 0; part < 16; ++part) {
            auto* effect = &model.parts.getElement(part)->effect;
            memory.addAssistantMap("kEffect", "kType", 2, 1, part, effect, 0);
            memory.addAssistantMap("kEffect", "kDepth", 2, 2, part, effect, 1);
            memory.addAssistantMap("kEffect", "kTime", 2, 3, part, effect, 2);
            // Counts the time from its lowest value: with a range from 100, position 12 is stored
            // as 112.
            memory.addIndexUsedMap(2, 3, part);
        }
        // No node stands behind this value, so its range, 0 to 15, and its default, 3, are given
        // here.
        memory.addInsideValMap("kEditor", "kPart", 3, 1, 0, 0, 15, 3);
        memory.addInsideValNameMap(3, 1, [](int part) { return "Part " + std::to_string(part + 1); });
        memory.addParamNameMap(3, 1, "Part on the screen");
        memory.addParamNameMap(1, 3, "Coarse");
    }

    // Declared before the model, which is given its address, so that it is destroyed after it.
    EvtSrv::EventPortManager manager;
    Instrument model{&manager};
};

class InstrumentMemory final : public ModelServiceIMemAPI {
public:
    InstrumentMemory() {
        initialize();
        m_qself = std::make_unique<ModelServiceQObject>(this);
        auto assistant = std::make_unique<InstrumentAssistant>(this);
        // Taken before the move, which empties the local pointer; the assistant itself stays where
        // it is.
        model = &assistant->model;
        m_assistant = std::move(assistant);
        m_assistant->registerParameterNames();
    }
    // Some tests have called terminate() already, so it has to bear a second call.
    ~InstrumentMemory() override { terminate(); }

    HRESULT QueryInterface(const GUID&, void**) override { return E_NOINTERFACE; }
    std::uint32_t AddRef() override { return 1; }
    std::uint32_t Release() override { return 1; }
    int MAPI_spinButtonMode() override { return 0; }
    HRESULT MAPI_save4undo(TMemProxy*) override { return ++undoSteps, S_OK; }

    int get(const TSingleBaseAddress& at) { return MAPI_getIndParam(at.block, at.param, at.index); }
    HRESULT set(const TSingleBaseAddress& at, int value) {
        return MAPI_setIndParam(at.block, at.param, at.index, value);
    }

    using ModelServiceIMemAPI::getParamInfo;
    using ModelServiceIMemAPI::m_qself;
    using ModelServiceIMemAPI::setParamInfo;

    Instrument* model;
    int undoSteps = 0;
};
