// The three kinds of daily bonus, for the rules that all of them share.
#pragma once

#include "state/Grants.h"

namespace game {

struct CommandScope;

/// One bonus of a player at one moment.
struct DailyBonus {
    const LivePlayer& player;
    int etid;
    const DailyBonusSystemComponent& content;
    const DailyBonusState* state; // null before the first day
    Time now;

    /// When the period began that runs now.
    Time TodaysClaimDate() const;
    Time NextClaimDate() const;
    TimeSpan Period() const;
    /// Whether the state is of an earlier period.
    bool IsOutdated() const;
};

struct DailyBonusKind {
    bool (*isOver)(const DailyBonus&); // so that a new state takes the place of the old one
    bool (*canClaim)(const DailyBonus&);
    void (*begin)(LivePlayer& player, const DailyBonus&, DailyBonusState& state);
    /// Gives what is due, and notes that.
    void (*claim)(CommandScope& scope, const DailyBonus&, DailyBonusState& state, int index, GrantResult& given);
};

extern const DailyBonusKind CardsBonus, TurnsBonus, LadderBonus;

/// For how long a mark still counts: one of a clock that was far ahead locks nothing.
bool IsWithin(Time mark, TimeSpan length, Time now);

} // namespace game
