#pragma once

#include "game/startup/DependencyAction.h"

#include <set>

namespace client {

/// How a run went, or goes.
struct DependencyExecutionResults {
    bool ExecutionSucceeded = true;
    int TasksRequested = 0;
    platform::Seconds TotalTime{};
    std::vector<std::shared_ptr<BaseDependencyAction>> SuccessfulActions; // in the order in which they ended
    std::shared_ptr<BaseDependencyAction> FirstFailedAction;
    PanicReport Failure; // the first one

    float PercentageComplete() const { return TasksRequested ? float(SuccessfulActions.size()) / TasksRequested : 0; }
};

/// Runs steps in the order in which they were added, each as soon as what it waits for is over: at most one begins per
/// frame, several may run at once. The first failure or time-out of a step that cannot be missed ends the run. Good for
/// one run.
class ParallelDependencyExecutor : public platform::Object {
public:
    using Results = std::shared_ptr<DependencyExecutionResults>;
    using ProgressCallback =
        std::function<void(const BaseDependencyAction& started, const DependencyExecutionResults&)>;

    void AddDependency(std::shared_ptr<BaseDependencyAction> step);
    /// Nothing begins before the next Update.
    platform::Task<Results> Execute(ProgressCallback progress = {});
    /// Once per frame. Throws when nothing can begin and nothing runs: then a step waits for one that never comes.
    void Update();

protected:
    friend class BaseDependencyAction;
    using Step = std::shared_ptr<BaseDependencyAction>;

    /// How many steps may run at the same time.
    virtual std::size_t AtOnce() const { return std::numeric_limits<std::size_t>::max(); }
    virtual void Begin(Step step);
    virtual void OnCompleted(BaseDependencyAction& step);
    void OnFailed(BaseDependencyAction& step, PanicReport failure);

    void Start(Step step);
    bool IsInProgress(const BaseDependencyAction& step) const;
    /// Notes the end of a step; the last one ends the run. Its duration.
    platform::Seconds Finish(BaseDependencyAction& step);

    std::vector<Step> queue, inProgress;
    bool checksTimeOuts = true;

private:
    void End();
    bool CanRun(const BaseDependencyAction& step) const;

    std::set<std::type_index> completed;
    Results results;
    platform::Promise<Results> ended;
    platform::Seconds startTime{};
    ProgressCallback progressCallback;
    bool started = false, allCompleted = false;
};

/// Runs one step after the other.
class DependencyExecutor final : public ParallelDependencyExecutor {
    std::size_t AtOnce() const override { return 1; }
};

/// Plays the same steps without running them, so that the loading screen can cover something else.
class FakeDependencyExecutor final : public ParallelDependencyExecutor {
public:
    FakeDependencyExecutor() { checksTimeOuts = false; }
    /// Lets all that is left end at once, after a pause.
    platform::Task<void> EndFakeLoad(std::chrono::milliseconds delay);

private:
    void Begin(Step step) override;
    void OnCompleted(BaseDependencyAction& step) override;

    std::chrono::milliseconds timePerStep{50};
};

} // namespace client
