#pragma once

#include "content/ContentDates.h"
#include "state/Commands.h"
#include "state/Grants.h"
#include "state/Purchases.h"
#include "state/PuzzleDates.h"

namespace game {

/// Whether the period in which the watched videos are counted is over. A period that ends in more than two days counts
/// as over, since the clock must have been wrong when it began.
template <class State> bool IsVideoPeriodOver(const State& state, Time now) {
    return !state.has_rv_cap_reset_time() || IsOver(ToDateTime(state.rv_cap_reset_time()), std::chrono::days(2), now);
}

/// Counts a watched video, and begins a new period if the last one is over. Without `period`, the new period ends at
/// midnight in the player's time zone.
template <class State> void CountEventVideo(State& state, Time now, std::optional<std::chrono::seconds> period = {}) {
    if (IsVideoPeriodOver(state, now)) {
        state.set_num_rv_in_period(0);
        *state.mutable_rv_cap_reset_time() =
            FromDateTime(period ? now + *period : NextLocalMidnight(now), DateType_Utc);
    }
    state.set_num_rv_in_period(state.num_rv_in_period() + 1);
}

/// Returns when the player may watch the next video; nullopt if that is possible now.
template <class State> std::optional<Time> NextEventVideoAt(const State& state, int cap, Time now) {
    if (IsVideoPeriodOver(state, now) || state.num_rv_in_period() < std::max(1, cap)) return std::nullopt;
    return ToDateTime(state.rv_cap_reset_time());
}

inline int EventVideoCap(const Player& player, const CollectionEventRvTuning& tuning) {
    return GetTotalLifetimeSpendCents(player) > 0 ? tuning.payer_daily_cap() : tuning.non_payer_daily_cap();
}

inline PlayerCommandResult GrantEventVideoReward(CommandScope& scope, int currencyEtid, int amount,
                                                 GrantContextType contextType) {
    GrantList reward;
    *reward.Add() = MakeGrant(ResourceGrant, currencyEtid, amount);
    return OkResult(ProcessGrants(scope.player, reward, scope.now, scope.CreateContext(contextType)).ToCommandResult());
}

} // namespace game
