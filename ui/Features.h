#pragma once

#include "app/ServiceLocator.h"
#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "state/Commands.h"

namespace client {

/// Events in the life of the app. Features register functions for them with Features::At.
enum class LifecycleEvent {
    EveryFrame,
    Suspend, // the app goes to the background or quits; the player's data is saved right afterwards
    Resume,  // the app returns to the foreground
    Restart, // the game closes everything and starts again
};

/// Collects what the features register when the game starts.
struct Features {
    /// The commands of all features. Each feature adds its own with its `AddXCommands(CommandTable&)` function.
    std::shared_ptr<game::CommandTable> commands = std::make_shared<game::CommandTable>();

    /// Registers the root class of a layout that code opens by its path, such as a dialog or a screen.
    template <class Root> void Layout(const std::string& path) { platform::Assets::Get().Expect<Root>(path); }
    /// Registers a component that any layout may use.
    template <class T> void Widget() { platform::RegisterComponent<T>(); }
    /// Registers a manager. The managers are created one after another, in the order of registration.
    template <class T> void Manager(Slot<T>& slot) { AddManager(slot, managers); }
    /// Registers a manager that needs the social services, such as friends or chat. It is created later than the
    /// others, when those services are ready.
    template <class T> void SocialManager(Slot<T>& slot) { AddManager(slot, socialManagers); }
    std::vector<std::function<platform::Task<void>()>> managers, socialManagers;

    /// Registers a function to call at a lifecycle event. The function may be called before the player is loaded.
    void At(LifecycleEvent moment, std::function<void()> work) { lifecycleHandlers[moment].push_back(std::move(work)); }
    template <class T> void At(LifecycleEvent moment, Slot<T>& slot, void (T::*work)()) {
        At(moment, [&slot, work] {
            if (slot) (*slot.*work)();
        });
    }
    /// Calls all functions that are registered for this event. If one throws, the others are still called.
    void Call(LifecycleEvent moment) const;

    /// Registers work for the start of the game. The home screen opens only after this work has finished.
    void AtSessionStart(std::function<platform::Task<void>(bool isNewDay)> work) {
        sessionStarts.push_back(std::move(work));
    }
    template <class T> void AtSessionStart(Slot<T>& slot, platform::Task<void> (T::*work)(bool isNewDay)) {
        AtSessionStart([&slot, work](bool isNewDay) { return BeginSessionOf<T>(slot, work, isNewDay); });
    }
    /// Runs the work registered with AtSessionStart, in order. If one function throws, the others still run.
    platform::Task<void> BeginSession(bool isNewDay) const;

private:
    template <class T> void AddManager(Slot<T>& slot, std::vector<std::function<platform::Task<void>()>>& all) {
        all.push_back([&slot] {
            slot = std::make_shared<T>();
            return Init<T>(slot);
        });
    }
    std::map<LifecycleEvent, std::vector<std::function<void()>>> lifecycleHandlers;
    std::vector<std::function<platform::Task<void>(bool)>> sessionStarts;

    template <class T> static platform::Task<void>
    BeginSessionOf(std::shared_ptr<T> manager, platform::Task<void> (T::*work)(bool), bool isNewDay) {
        if (manager) co_await (*manager.*work)(isNewDay);
    }
    template <class T> static platform::Task<void> Init(std::shared_ptr<T> manager) {
        if constexpr (requires { manager->Init().IsReady(); })
            co_await manager->Init();
        else if constexpr (requires { manager->Init(); })
            manager->Init();
        co_return;
    }
};

} // namespace client
