#pragma once

#include "platform/core/Task.h"

namespace client {

/// The player's progress in the duel journey, a series of matches that ends with a boss.
struct DuelJourneyStanding {
    game::DuelJourneyLocalState State;
    int Levels = 0, TotalLives = 0;
    bool CanClaimRewards = false;
    game::AssetRef BossIcon;
};

/// Functions through which matches use the duel journey. By default, they act as if there were no journey.
struct DuelJourneyHooks {
    static inline std::optional<DuelJourneyStanding> (*FindStanding)() = [] {
        return std::optional<DuelJourneyStanding>();
    };
    /// Whether the player's first journey is due: the tutorial is over, and no journey has started yet. It starts on
    /// the home screen.
    static inline bool (*ShouldStartFtue)() = [] { return false; };
    /// Set when the player taps the journey during a match. The journey then starts as soon as the player is back home.
    static inline bool isFtueRequested = false;
    /// Returns the commands that record the end of a journey match: a win advances a level, a loss costs a life, a draw
    /// changes neither. They are saved together with the match's rewards.
    static inline std::vector<game::PlayerCommand> (*CreateMatchEndCommands)(bool playerWon, bool draw) =
        [](bool, bool) { return std::vector<game::PlayerCommand>(); };
    /// Begins the match of the next level and returns its id; empty if it cannot begin.
    static inline platform::Task<std::string> (*BeginDuelsJourneyMatch)() = []() -> platform::Task<std::string> {
        co_return "";
    };
    using Grants = std::optional<std::vector<game::Grant>>;
    /// Claims the journey's rewards and returns them. Returns none if there is nothing to claim.
    static inline platform::Task<Grants> (*ClaimRewards)() = []() -> platform::Task<Grants> { co_return Grants(); };
};

} // namespace client
