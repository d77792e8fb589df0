#pragma once

#include "cma/models/additionalparametermodel.h"
#include "cma/tables/elements.h"
#include "cma/updaters/updatertosendmeassage.h"

// What a change marks as edited, beside what it sends.
namespace CMA {

// A block of the multi or performance. In voice mode there is none.
template <typename Base>
class SONORAK_TARNCMA_EXPORT MultiUpdater : public Base {
public:
    using Base::Base;

    void execEditFlag(ModelSrv::ModelPart*, std::uint16_t) override {
        if (!this->isStateVoice())
            markEdited(this->getAddModel()->common.param8, ADD::CommonParam8::ModeEditCompare);
    }
};

// A block that every program has: in voice mode it is the voice's.
template <typename Base>
class SONORAK_TARNCMA_EXPORT ProgramUpdater : public MultiUpdater<Base> {
public:
    using MultiUpdater<Base>::MultiUpdater;

    void execEditFlag(ModelSrv::ModelPart* part, std::uint16_t index) override {
        MultiUpdater<Base>::execEditFlag(part, index);
        if (this->isStateVoice())
            markEdited(this->getAddModel()->parts.getElement(0)->param8, ADD::PartParam8::ModeEditCompare);
    }
};

// A block of a model that has a mark of its own.
template <typename Base, Param8Node AdditionalParameterModel::*Node, std::uint16_t Mark>
class SONORAK_TARNCMA_EXPORT MarkingUpdater : public Base {
public:
    using Base::Base;

    void execEditFlag(ModelSrv::ModelPart*, std::uint16_t) override {
        markEdited((this->getAddModel()->*Node).param8, Mark);
    }
};

template <typename Base>
using SystemUpdater = MarkingUpdater<Base, &AdditionalParameterModel::utility, ADD::UtilityParam8::ModeEdit>;
template <typename Base>
using MasterUpdater = MarkingUpdater<Base, &AdditionalParameterModel::master, ADD::MasterParam8::ModeEdit>;
template <typename Base>
using RemoteUpdater = MarkingUpdater<Base, &AdditionalParameterModel::remote, ADD::RemoteParam8::ModeEdit>;

} // namespace CMA
