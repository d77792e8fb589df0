#pragma once

#include "cma/models/coremodelserver.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <string>

namespace CMA {

// As large as the instrument.
inline CoreModelSpec instrumentSpec() {
    CoreModelSpec spec;
    spec.multi = {.partSum = 16, .audioInputPartSum = 2, .adInsertionSum = 2};
    spec.voice = {.partSum = 16, .insertionSum = 2, .elementSum = 73};
    spec.system = {.audioInputPartSum = 2, .adInsertionSum = 2, .microTuningSum = 8, .quickSetupSum = 3};
    spec.localOnly = true;
    return spec;
}

class LiveModels : public testing::Test {
protected:
    EvtSrv::EventPortManager manager;
    CoreModelServer models{&manager, instrumentSpec()};
};

// Writes down what a block tells, as "index=value".
template <typename T>
class NewsUpdater : public ModelSrv::ModelUpdater<T> {
public:
    explicit NewsUpdater(ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>& block) : m_block(block) {
        block.addUpdater(this, false, ModelSrv::ModelPartIndex_All);
    }
    ~NewsUpdater() override { m_block.removeUpdater(this, false); }

    using ModelSrv::ModelUpdater<T>::update;
    void update(ModelSrv::ModelPart*, const T& value, std::uint16_t index) override {
        m_news += (m_news.empty() ? "" : " ") + std::to_string(index) + "=" + std::to_string(value);
    }
    void initialize(ModelSrv::ModelPart*) override { m_news += " initialize"; }

    std::string take() { return std::exchange(m_news, {}); }

private:
    ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>& m_block;
    std::string m_news;
};

} // namespace CMA
