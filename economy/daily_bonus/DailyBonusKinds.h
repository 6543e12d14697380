// The interface that the three kinds of daily bonus implement.
#pragma once

#include "state/Grants.h"

namespace game {

struct CommandScope;

/// A player's daily bonus with its content, its saved state and the current time.
struct DailyBonus {
    const LivePlayer& player;
    int etid;
    const DailyBonusSystemComponent& content;
    const DailyBonusState* state; // null before the first period has started
    Time now;

    /// Returns the start of the current period; the current time if no period is running.
    Time TodaysClaimDate() const;
    Time NextClaimDate() const;
    TimeSpan Period() const;
    /// Whether the saved period is over. Also returns true if it starts more than one period in the future, which means
    /// that it was saved while the clock was wrong.
    bool IsOutdated() const;
};

struct DailyBonusKind {
    bool (*needsNewPeriod)(const DailyBonus&); // whether `startPeriod` should run
    bool (*canClaim)(const DailyBonus&);
    void (*startPeriod)(LivePlayer& player, const DailyBonus&, DailyBonusState& state);
    /// Grants the reward that is due and records the claim in `state`.
    void (*claim)(CommandScope& scope, const DailyBonus&, DailyBonusState& state, int index, GrantResult& grantResult);
};

extern const DailyBonusKind CardsBonus, TurnsBonus, LadderBonus;

/// Whether less than `length` has passed since `start`. Returns false if `start` is more than `length` in the future,
/// as after a clock change.
bool IsWithin(Time start, TimeSpan length, Time now);

} // namespace game
