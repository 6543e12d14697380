#pragma once

#include "app/Panic.h"
#include "platform/core/Task.h"

#include <typeindex>

namespace client {

class ParallelDependencyExecutor;

/// One step of the start-up. It names the steps that must be complete before it begins, does its work in Execute, and
/// reports the end once, at any time, with OnComplete or OnFailed. A step is identified by its class.
class BaseDependencyAction : public platform::Object {
public:
    static constexpr int NoTimeOut = std::numeric_limits<int>::max();

    virtual platform::Task<void> Execute() = 0;
    /// Shown on the loading screen while the step runs.
    virtual std::string GetDescription() const { return Name() + "_name"; }
    virtual std::vector<std::type_index> GetDependencies() const { return {}; }
    virtual int TimeOutSeconds() const { return 30; }
    /// Whether the start continues after this failure or a timeout of the step.
    virtual bool IsOptionalAfter(const PanicReport& failure) const { return false; }

    void OnComplete();
    void OnFailed(std::string message, PanicSolution solution);
    void OnFailed(std::string header, std::string body, std::string message, PanicSolution solution);

    /// The name of the class, without and with its namespace.
    std::string Name() const;
    std::string FullName() const;

private:
    friend class ParallelDependencyExecutor;
    ParallelDependencyExecutor* executor = nullptr;
    platform::Seconds startTime{}, completeTime{}; // real time at the beginning of the frame
    platform::Seconds timeoutStart{};              // start of the timeout, on a clock that stops during suspensions
    std::chrono::steady_clock::time_point exactStartTime; // exact, because most steps take less than a frame
};

/// "After<A, B>()" for GetDependencies.
template <class... Steps> std::vector<std::type_index> After() { return {typeid(Steps)...}; }

} // namespace client
