#pragma once

#include "app/ServiceLocator.h"
#include "platform/core/Task.h"
#include "platform/scene/Assets.h"
#include "state/Commands.h"

namespace client {

/// When the game calls features that have no screen to be called by.
enum class Moment {
    EveryFrame,
    Leaving, // the app goes to the background or ends; what the player has is saved right afterwards
    Return,
    Restart,
};

/// What a feature hands in when the game starts, from one function in its folder:
///
///     void RegisterTeaBreak(Features& features) {
///         game::AddTeaBreakCommands(*features.commands);
///         features.Manager(ServiceLocator::TeaBreak);
///         features.Layout<TeaBreakDialog>("UI/Dialogs/TeaBreakDialog");
///     }
struct Features {
    /// Each feature's `AddXCommands(CommandTable&)` fills it, which stands beside the rules and needs nothing else.
    std::shared_ptr<game::CommandTable> commands = std::make_shared<game::CommandTable>();

    /// A dialog, screen or other layout that code opens by its path.
    template <class Root> void Layout(const std::string& path) { platform::Assets::Get().Expect<Root>(path); }
    /// A class that layouts may use anywhere.
    template <class T> void Widget() { platform::RegisterComponent<T>(); }
    /// A service of the feature, such as `ServiceLocator::PiggyBank`: at each start it is made as soon as the player is
    /// known, and then its public Init is called, where it has one. All of them follow each other in the order of their
    /// registration. Nothing else of it is called unless At or AtSessionStart below names it.
    template <class T> void Manager(Slot<T>& slot) { AddManager(slot, managers); }
    /// A manager that deals with other players: it is made once the game knows who they are.
    template <class T> void SocialManager(Slot<T>& slot) { AddManager(slot, socialManagers); }
    std::vector<std::function<platform::Task<void>()>> managers, socialManagers;

    /// Work that needs no manager, from the first frame on: ask whether the player is there yet.
    void At(Moment moment, std::function<void()> work) { atMoments[moment].push_back(std::move(work)); }
    /// Work of a manager, while there is one: `At(Moment::EveryFrame, ServiceLocator::LTO, &LTOManager::Update)`. Who
    /// has to look for news only now and then is an IUpdateable instead, and says how often.
    template <class T> void At(Moment moment, Slot<T>& slot, void (T::*work)()) {
        At(moment, [&slot, work] {
            if (slot) (*slot.*work)();
        });
    }
    /// Calls all who wait for that moment, also when one of them fails.
    void Call(Moment moment) const;

    /// What has to be done before the game opens, once all managers are there: joining the season's league, for
    /// example. It hears whether the player's day is a new one.
    void AtSessionStart(std::function<platform::Task<void>(bool isNewDay)> work) {
        sessionStarts.push_back(std::move(work));
    }
    template <class T> void AtSessionStart(Slot<T>& slot, platform::Task<void> (T::*work)(bool isNewDay)) {
        AtSessionStart([&slot, work](bool isNewDay) { return BeginSessionOf<T>(slot, work, isNewDay); });
    }
    /// One after the other, also when one of them fails.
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
