#include "app/MainThreadDispatcher.h"

namespace client {

using platform::MainLoop;

namespace {

constexpr platform::Seconds fixedStep{.02};

thread_local bool isInUpdate = false;

struct UpdateScope {
    UpdateScope() { isInUpdate = true; }
    ~UpdateScope() { isInUpdate = false; }
};

template <class Action> Action RequireAction(Action action) {
    if (!action) throw std::invalid_argument("action");
    return action;
}

} // namespace

void MainThreadDispatcher::executeInUpdate(Action action) {
    auto run = [action = RequireAction(std::move(action))]() mutable {
        const UpdateScope scope;
        action();
    };
    // An action that posts itself again waits for the next frame; otherwise this frame would never end.
    isInUpdate ? MainLoop::Get().AtNextFrame(std::move(run)) : MainLoop::Get().PostFromThread(std::move(run));
}

void MainThreadDispatcher::executeInLateFrame(Action action) {
    MainLoop::Get().PostFromThread(
        [action = RequireAction(std::move(action))]() mutable { MainLoop::Get().AtEndOfFrame(std::move(action)); });
}

void MainThreadDispatcher::executeInFixedStep(Action action) {
    MainLoop::Get().PostFromThread([action = RequireAction(std::move(action))]() mutable {
        const platform::Seconds sinceStep{std::fmod(MainLoop::Get().RealTime().count(), fixedStep.count())};
        MainLoop::Get().After(fixedStep - sinceStep, std::move(action));
    });
}

void MainThreadDispatcher::executeRoutine(std::move_only_function<platform::Task<void>()> action) {
    MainLoop::Get().PostFromThread([action = RequireAction(std::move(action))]() mutable { WrapErrors(action()); });
}

} // namespace client
