/*
 * Supplies tests with a served set of models and with a recorder for the news of one block. The
 * recorder attaches itself when it is built and gathers what it hears into a string, which take()
 * hands over and empties.
 */
#pragma once

#include "cma/models/coremodelserver.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <string>

namespace CMA {

class LiveModels : public testing::Test {
protected:
    EvtSrv::EventPortManager manager;
    CoreModelServer models{&manager, instrumentModelSpec};
};

enum class Role { Listener, Sender };

// Writes down what a block tells, as "index=value". The sender also hears what the block only passes on.
template <typename T>
class NewsUpdater : public ModelSrv::ModelUpdater<T> {
public:
    explicit NewsUpdater(ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>& block,
                         Role role = Role::Listener)
        : m_block(block) {
        if (role == Role::Sender)
            block.addSender(this);
        else
            block.addUpdater(this, false, ModelSrv::ModelPartIndex_All);
    }
    // Uses the block a last time, so the recorder must be destroyed before the models.
    ~NewsUpdater() override { m_block.removeUpdater(this, false); }

    using ModelSrv::ModelUpdater<T>::update;
    void update(ModelSrv::ModelPart*, const T& value, std::uint16_t index) override {
        m_news += (m_news.empty() ? "" : " ") + std::to_string(index) + "=" + std::to_string(value);
    }
    // The space comes even when nothing precedes it.
    void initialize(ModelSrv::ModelPart*) override { m_news += " initialize"; }

    std::string take() { return std::exchange(m_news, {}); }

private:
    ModelSrv::ModelUpdateManager<ModelSrv::ModelPart, T>& m_block;
    std::string m_news;
};

} // namespace CMA
