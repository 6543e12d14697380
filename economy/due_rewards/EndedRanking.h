#pragma once

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "economy/due_rewards/DueRewards.h"
#include "services/social/events/EventManager.h"
#include "services/social/SocialManager.h"
#include "ui/Loc.h"

namespace client {

/// An ended ranking whose result the player has not seen yet. The type `Result` has the members `Place`, from 1, and
/// `Rewards`.
template <class Result> struct EndedRanking {
    EventInstance event;
    std::string icon, name;
    /// Claims the rewards and returns the result; none while the result is unavailable.
    std::function<platform::DetachedTask<std::optional<Result>>()> claim;
    std::function<platform::Task<void>(Result)> show; // opens the ranking's own dialog
    std::optional<Result> result = {};                // set by ClaimRanking; none before

    /// Whether to show the result. Players without rewards and points did not take part, so they do not see it.
    bool IsWorthShowing() const {
        return result && (!result->Rewards.empty() || ServiceLocator::Social->Events->GetScore(event) > 0);
    }
};

template <class Result>
platform::DetachedTask<std::vector<game::Grant>> ClaimRanking(std::shared_ptr<EndedRanking<Result>> ended) {
    ended->result = co_await ended->claim();
    co_return ended->result ? ended->result->Rewards : std::vector<game::Grant>();
}

template <class Result> platform::DetachedTask<bool> ShowEndedRanking(std::shared_ptr<EndedRanking<Result>> ended) {
    if (!ended->result) co_await ClaimRanking(ended);
    if (!ended->IsWorthShowing()) co_return false; // the result is not available yet, or the player did not take part
    co_await ended->show(*ended->result);
    co_return true;
}

template <class Result> DueReward ToDueReward(EndedRanking<Result> ranking) {
    const auto ended = std::make_shared<EndedRanking<Result>>(std::move(ranking));
    const auto outcome = [ended]() -> std::string {
        if (!ended->IsWorthShowing()) return "";
        return Loc::alize("event_ended_at_place",
                          {{"event", ended->name}, {"place", FormatNumber(ended->result->Place)}});
    };
    return {ended->icon, ended->name, [ended] { return ClaimRanking(ended); },
            [ended] { return ShowEndedRanking(ended); }, outcome};
}

} // namespace client
