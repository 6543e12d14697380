// The three kinds of daily bonus, behind one interface.
#pragma once

#include "state/Grants.h"

namespace game {

struct CommandScope;

/// One bonus of a player at one moment.
struct DailyBonus {
    const LivePlayer& player;
    int etid;
    const DailyBonusSystemComponent& content;
    const DailyBonusState* state; // null before the first period
    Time now;

    /// Returns the start of the current period.
    Time TodaysClaimDate() const;
    Time NextClaimDate() const;
    TimeSpan Period() const;
    /// Whether the state is of an earlier period.
    bool IsOutdated() const;
};

struct DailyBonusKind {
    bool (*needsNewPeriod)(const DailyBonus&); // whether `startPeriod` may replace the state
    bool (*canClaim)(const DailyBonus&);
    void (*startPeriod)(LivePlayer& player, const DailyBonus&, DailyBonusState& state);
    /// Grants what is due and records that in `state`.
    void (*claim)(CommandScope& scope, const DailyBonus&, DailyBonusState& state, int index, GrantResult& grantResult);
};

extern const DailyBonusKind CardsBonus, TurnsBonus, LadderBonus;

/// Whether `now` is less than `length` after `mark`. Marks further ahead than `length` come from a wrong clock and do
/// not count.
bool IsWithin(Time mark, TimeSpan length, Time now);

} // namespace game
