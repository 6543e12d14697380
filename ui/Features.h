#pragma once

#include "app/ServiceLocator.h"
#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "state/Commands.h"

namespace client {

/// Moments at which the game calls features.
enum class Moment {
    EveryFrame,
    Leaving, // the app goes to the background or quits; the player is saved right afterwards
    Return,
    Restart,
};

/// What a feature registers when the game starts, from one function in its folder:
///
///     void RegisterTeaBreak(Features& features) {
///         game::AddTeaBreakCommands(*features.commands);
///         features.Manager(ServiceLocator::TeaBreak);
///         features.Layout<TeaBreakDialog>("UI/Dialogs/TeaBreakDialog");
///     }
struct Features {
    /// Filled by the `AddXCommands(CommandTable&)` of each feature.
    std::shared_ptr<game::CommandTable> commands = std::make_shared<game::CommandTable>();

    /// Registers the root class of a layout that code opens by its path, such as a dialog or a screen.
    template <class Root> void Layout(const std::string& path) { platform::Assets::Get().Expect<Root>(path); }
    /// Registers a component that any layout may use.
    template <class T> void Widget() { platform::RegisterComponent<T>(); }
    /// Registers a service of the feature, such as `ServiceLocator::PiggyBank`. On each start, once the player is
    /// known, all services are created in the order of registration, and their public Init is called if they have one.
    /// Use At and AtSessionStart below to have other functions called.
    template <class T> void Manager(Slot<T>& slot) { AddManager(slot, managers); }
    /// Registers a manager that deals with other players. It is created later, once the social services are ready.
    template <class T> void SocialManager(Slot<T>& slot) { AddManager(slot, socialManagers); }
    std::vector<std::function<platform::Task<void>()>> managers, socialManagers;

    /// Registers work that needs no manager. It is called from the first frame on, even before the player is known.
    void At(Moment moment, std::function<void()> work) { atMoments[moment].push_back(std::move(work)); }
    /// Registers work of a manager, skipped while there is none: `At(Moment::EveryFrame, ServiceLocator::LTO,
    /// &LTOManager::Update)`. For polling at intervals, derive from IUpdateable instead.
    template <class T> void At(Moment moment, Slot<T>& slot, void (T::*work)()) {
        At(moment, [&slot, work] {
            if (slot) (*slot.*work)();
        });
    }
    /// Calls everything that is registered for the moment, even if something throws.
    void Call(Moment moment) const;

    /// Registers work that has to be done before the game opens, after all managers are created: joining the season's
    /// league, for example. `isNewDay` is true on the player's first start of a day.
    void AtSessionStart(std::function<platform::Task<void>(bool isNewDay)> work) {
        sessionStarts.push_back(std::move(work));
    }
    template <class T> void AtSessionStart(Slot<T>& slot, platform::Task<void> (T::*work)(bool isNewDay)) {
        AtSessionStart([&slot, work](bool isNewDay) { return BeginSessionOf<T>(slot, work, isNewDay); });
    }
    /// Runs the registered work in order, even if something throws.
    platform::Task<void> BeginSession(bool isNewDay) const;

private:
    template <class T> void AddManager(Slot<T>& slot, std::vector<std::function<platform::Task<void>()>>& all) {
        all.push_back([&slot] {
            slot = std::make_shared<T>();
            return Init<T>(slot);
        });
    }
    std::map<Moment, std::vector<std::function<void()>>> atMoments;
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
