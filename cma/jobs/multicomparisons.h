#pragma once

#include "cma/jobs/comparison.h"
#include "cma/jobs/multireflect.h"
#include "cma/models/additionalparametermodel.h"
#include "cma/models/programselector.h"

namespace CMA {

// Compares the edited program with the stored one.
template <typename Reflect>
class SONORAK_TARNCMA_EXPORT RecallCompare : public Comparison<Reflect> {
public:
    using Comparison<Reflect>::Comparison;

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

private:
    void reflectCurrentProgram();

    EditedMulti m_edited;
};
using MixRecallCompare = RecallCompare<MultiReflect>;
using PerformanceRecallCompare = RecallCompare<PerformanceReflect>;

// Keeps the multi that was edited last, until another one is edited and left. It can be recalled any number
// of times, with the stored voices.
class SONORAK_TARNCMA_EXPORT JobMixRecall : public Comparison<MultiReflect> {
public:
    using Comparison::Comparison;

    void keep(const EditedMulti& edited) { m_edited = edited; }

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

private:
    EditedMulti m_edited;
};

// The same for the performance.
class SONORAK_TARNCMA_EXPORT JobPerformanceRecall : public JobMixRecall {
public:
    using JobMixRecall::JobMixRecall;

    // Whether it keeps and recalls.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

private:
    bool m_isEnabled = true;
};

// Lets the user try stored programs one after the other. Nothing is loaded without a begin, which the node's
// "Try Comparison" stands for too.
class SONORAK_TARNCMA_EXPORT TryComparison : public Comparison<MultiRecallBase> {
public:
    using Comparison::Comparison;

    // The program that is selected, as the derived job names it.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

protected:
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

    virtual bool isOwnState() const = 0;
    virtual AdditionalParameterModel::ComparableNode& node() const = 0;
    virtual void select(EvtSrv::MemoryHolder& arg, bool load) = 0;
    virtual void rememberSelection() {}
    virtual void restoreSelection() = 0;

private:
    bool m_hasBegun = false;
    EditedMulti m_edited;
};

class SONORAK_TARNCMA_EXPORT MultiTryComparison : public TryComparison {
public:
    using TryComparison::TryComparison;

protected:
    bool isOwnState() const override { return isStateMulti(); }
    AdditionalParameterModel::ComparableNode& node() const override { return getAddModel()->multi; }
    void select(EvtSrv::MemoryHolder& arg, bool load) override;
    void restoreSelection() override;
};

class SONORAK_TARNCMA_EXPORT PerfTryComparison : public TryComparison {
public:
    using TryComparison::TryComparison;

protected:
    bool isOwnState() const override { return isStatePerformance(); }
    AdditionalParameterModel::ComparableNode& node() const override { return getAddModel()->performance; }
    void select(EvtSrv::MemoryHolder& arg, bool load) override;
    void rememberSelection() override;
    void restoreSelection() override;

private:
    ProgramSelection m_saved{};
};

// The search for a performance by category. It ends with the performance that was selected before, edited or
// not, or with the one that was found: then the edited one is kept for the edit recall.
class SONORAK_TARNCMA_EXPORT PerfTryComparisonOfCtgrySrch : public Comparison<PerformanceReflect> {
public:
    using Comparison::Comparison;

protected:
    // `keepEdited`.
    std::uint32_t beginComparison(EvtSrv::MemoryHolder& arg) override;
    // `goBack` and `withEdited`.
    std::uint32_t endComparison(EvtSrv::MemoryHolder& arg) override;

private:
    void handOverToEditRecall(const EditedMulti& edited);
    void enableEditRecall(bool enable);

    ProgramSelection m_saved{0x3F, 0x40, 0};
    EditedMulti m_edited;
};

} // namespace CMA
