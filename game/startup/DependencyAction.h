#pragma once

#include "app/Panic.h"
#include "platform/core/Task.h"

#include <typeindex>

namespace client {

class ParallelDependencyExecutor;

/// Base class of a startup step. GetDependencies names the steps that must be complete before this one starts. Execute
/// does the work, and then calls OnComplete or OnFailed once; it may do so in a later frame. Each step has a class of
/// its own, which identifies it.
class BaseDependencyAction : public platform::Object {
public:
    static constexpr int NoTimeOut = std::numeric_limits<int>::max();

    virtual platform::Task<void> Execute() = 0;
    /// Returns the text that the loading screen shows while the step runs. StartupStep returns a localised text instead
    /// of this default.
    virtual std::string GetDescription() const { return Name() + "_name"; }
    virtual std::vector<std::type_index> GetDependencies() const { return {}; }
    virtual int TimeOutSeconds() const { return 30; }
    /// Whether the startup continues although this step has failed or timed out.
    virtual bool IsOptionalAfter(const PanicReport& failure) const { return false; }

    void OnComplete();
    void OnFailed(std::string message, PanicSolution solution);
    void OnFailed(std::string header, std::string body, std::string message, PanicSolution solution);

    /// Returns the name of the step's class. FullName includes the namespace.
    std::string Name() const;
    std::string FullName() const;

private:
    friend class ParallelDependencyExecutor;
    ParallelDependencyExecutor* executor = nullptr;
    /// Real time at the beginning of the frame in which the step has started or ended.
    platform::Seconds startTime{}, completeTime{};
    /// Start of the timeout, measured with a clock that stops during suspensions.
    platform::Seconds timeoutStart{};
    std::chrono::steady_clock::time_point exactStartTime; // exact time, because most steps take less than one frame
};

/// Returns a list of step classes for GetDependencies, as in `return After<A, B>();`.
template <class... Steps> std::vector<std::type_index> After() { return {typeid(Steps)...}; }

} // namespace client
