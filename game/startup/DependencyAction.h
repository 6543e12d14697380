#pragma once

#include "app/Panic.h"
#include "platform/core/Task.h"

#include <typeindex>

namespace client {

class ParallelDependencyExecutor;

/// One step of the start-up. It says which steps must be over before it may begin, does its work in Execute, and
/// reports the end itself, at any time: once with OnComplete, or with OnFailed. A step is known by its class.
class BaseDependencyAction : public platform::Object {
public:
    static constexpr int NoTimeOut = std::numeric_limits<int>::max();

    virtual platform::Task<void> Execute() = 0;
    /// What the player reads meanwhile.
    virtual std::string GetDescription() const { return Name() + "_name"; }
    virtual std::vector<std::type_index> GetDependencies() const { return {}; }
    virtual int TimeOutSeconds() const { return 30; }
    /// Whether the start goes on when this step has failed that way, or takes too long.
    virtual bool CanBeMissed(const PanicReport& failure) const { return false; }

    void OnComplete();
    void OnFailed(std::string message, PanicSolution solution);
    void OnFailed(std::string header, std::string body, std::string message, PanicSolution solution);

    /// The class's own name, and with its namespace for the log.
    std::string Name() const;
    std::string FullName() const;

private:
    friend class ParallelDependencyExecutor;
    ParallelDependencyExecutor* executor = nullptr;
    platform::Seconds startTime{}, completeTime{}; // of the frames
    platform::Seconds waitsSince{};                // without the time that the player was away
    std::chrono::steady_clock::time_point begun;   // most steps need less than a frame
};

/// "After<A, B>()" for GetDependencies.
template <class... Steps> std::vector<std::type_index> After() { return {typeid(Steps)...}; }

} // namespace client
