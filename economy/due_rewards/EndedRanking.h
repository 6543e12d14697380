#pragma once

#include "app/util/Culture.h"
#include "economy/due_rewards/DueRewards.h"
#include "ui/Loc.h"

namespace client {

/// A ranking that is over, of which the player has still to hear. A `Result` has his `Place`, from 1, and the `Rewards`
/// that he got.
template <class Result> struct EndedRanking {
    std::string icon, name;
    std::function<platform::Errand<std::optional<Result>>()> claim; // none when it cannot be had now
    std::function<platform::Task<void>(Result)> tell;               // the dialog of its own
    std::optional<Result> result = {};                              // once it is claimed
};

template <class Result>
platform::Errand<std::vector<game::Grant>> ClaimRanking(std::shared_ptr<EndedRanking<Result>> ended) {
    ended->result = co_await ended->claim();
    co_return ended->result ? ended->result->Rewards : std::vector<game::Grant>();
}

template <class Result> platform::Errand<bool> TellRanking(std::shared_ptr<EndedRanking<Result>> ended) {
    if (!ended->result) co_await ClaimRanking(ended);
    if (!ended->result) co_return false; // another time
    co_await ended->tell(*ended->result);
    co_return true;
}

/// How a ranking ended, told at home: also to who has won nothing.
template <class Result> DueReward ToDueReward(EndedRanking<Result> ranking) {
    const auto ended = std::make_shared<EndedRanking<Result>>(std::move(ranking));
    const auto outcome = [ended]() -> std::string {
        if (!ended->result) return "";
        return Loc::alize("event_ended_at_place",
                          {{"event", ended->name}, {"place", FormatNumber(ended->result->Place)}});
    };
    return {ended->icon, ended->name, [ended] { return ClaimRanking(ended); }, [ended] { return TellRanking(ended); },
            outcome};
}

} // namespace client
