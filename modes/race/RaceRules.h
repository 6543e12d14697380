#pragma once

#include "state/Commands.h"

namespace game {

// The race mode: the player and four bots earn points. The first three to reach the goal win prizes.

enum class RacePhase { NotStarted, Active, TimesUp, OverLost, OverPlaced };

/// The state of the race for display.
struct RaceStanding {
    const RaceModeConfig* Config = nullptr; // null if there is no race to show
    RacePhase Round = RacePhase::NotStarted;
    int Score = 0, Goal = 0;
    int Place = -1; // the player's place, from 0; -1 for none
    std::vector<std::int64_t> Rivals;
    std::vector<int> Scores, Places; // the rivals' scores and places
    Time StartedAt, EndsAt;
    bool IsClaimed = false;

    const RaceModeRewards* Reward() const {
        return Config && Place >= 0 && Place < Config->rewards_size() ? &Config->rewards(Place) : nullptr;
    }
    /// Whether the player reached the goal early enough to win a prize.
    bool IsWon() const { return Round == RacePhase::OverPlaced && Reward(); }
    bool HasReward() const { return IsWon() && !IsClaimed; }
};
/// Returns the player's race, or else the race that the player can start now. A screen that already shows a race passes
/// that race's start time as `shownRaceStart`, to get the result even after the event has closed.
RaceStanding GetRaceStanding(const LivePlayer& player, Time now, Time shownRaceStart = {});

/// Returns the index of the race that is open for the player now; -1 if there is none.
int FindOpenRace(const LivePlayer& player, Time now);
/// Returns how long it takes until the first race in the content opens again.
std::chrono::seconds TimeUntilNextRace(const LivePlayer& player, Time now);
/// Returns the rivals' scores after the player's score has changed to `score`. When the player is close to `goal`, the
/// rivals that are meant to win reach it first.
std::vector<int> CalculateRivalScores(const RaceModeState& race, const RaceModeConfig& config, int score, int goal,
                                      Time now);

/// Starts a race against randomly chosen bots.
PlayerCommand CreateRaceModeStartRoundCommand();
PlayerCommand CreateRaceModeSaveBotScoresCommand(const std::vector<int>& scores, int playerScore);
/// Grants the reward for the player's place once, even if the command is resent.
PlayerCommand CreateRaceModeClaimRewardsCommand();
PlayerCommand CreateRaceModeLoggedFinishCommand();
void AddRaceCommands(CommandTable& commands);

/// Returns the ids of the bots that can be rivals. RegisterRaceMode() sets this function.
inline std::vector<std::int64_t> (*FindRaceRivals)() = [] { return std::vector<std::int64_t>(); };

} // namespace game
