#pragma once

#include "platform/core/Task.h"

namespace client {

/// How far the player is on his way to the boss.
struct DuelJourneyStanding {
    game::DuelJourneyLocalState State;
    int Levels = 0, TotalLives = 0;
    bool CanClaimRewards = false;
    game::AssetRef BossIcon;
};

/// What the end of a match asks of the journey of duels. Until somebody leads one, there is none.
struct DuelJourneyHooks {
    static inline std::optional<DuelJourneyStanding> (*FindStanding)() = [] {
        return std::optional<DuelJourneyStanding>();
    };
    /// He has learnt the game and has never heard of a journey: his first one begins as soon as he is at home.
    static inline bool (*ShouldStartFtue)() = [] { return false; };
    /// He has tapped on it in a match and is on his way home: it waits for no better moment.
    static inline bool isFtueWanted = false;
    /// What notes in his record that a match on the journey has ended: the next level, or a life less, or after a draw
    /// neither. It is saved together with what the match pays.
    static inline std::vector<game::PlayerCommand> (*FinishMatch)(bool playerWon, bool draw) = [](bool, bool) {
        return std::vector<game::PlayerCommand>();
    };
    /// The match on the level that comes next, by its id; empty when it cannot be begun.
    static inline platform::Task<std::string> (*BeginDuelsJourneyMatch)() = []() -> platform::Task<std::string> {
        co_return "";
    };
    /// What the journey has brought, once; none when there is nothing to claim.
    using Grants = std::optional<std::vector<game::Grant>>;
    static inline platform::Task<Grants> (*ClaimRewards)() = []() -> platform::Task<Grants> { co_return Grants(); };
};

} // namespace client
