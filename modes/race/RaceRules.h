#pragma once

#include "state/Commands.h"

namespace game {

// A race to a goal against four computers, which move as the player does. It lies in his `race_mode_state`.

enum class RaceRound { NotStarted, Active, TimesUp, OverLost, OverPlaced };

/// How the race stands: one answer for every screen.
struct RaceStanding {
    const RaceModeConfig* Config = nullptr; // none: there is no race now
    RaceRound Round = RaceRound::NotStarted;
    int Score = 0, Goal = 0;
    int Place = -1; // of the player, from 0; -1 for none
    std::vector<std::int64_t> Rivals;
    std::vector<int> Scores, Places; // of the rivals
    Time StartedAt, EndsAt;
    bool IsClaimed = false;

    const RaceModeRewards* Reward() const {
        return Config && Place >= 0 && Place < Config->rewards_size() ? &Config->rewards(Place) : nullptr;
    }
    /// Whether he reached the goal in time for a prize. Who arrives behind those has lost.
    bool IsWon() const { return Round == RaceRound::OverPlaced && Reward(); }
    bool HasReward() const { return IsWon() && !IsClaimed; }
};
/// Whoever has seen a race begin, at that time, sees how it ended, also when no races are run any more.
RaceStanding GetRaceStanding(const LivePlayer& player, Time now, Time watched = {});

/// The one that can be begun now, by its place in the content; -1 for none.
int FindOpenRace(const LivePlayer& player, Time now);
/// Where the rivals get to when the player has so many points. They stay close to him, each in a place of his own, and
/// the goal is reached in the order that was drawn at the start.
std::vector<int> MoveRivals(const RaceModeState& race, const RaceModeConfig& config, int score, int goal, Time now);

/// Against these computers.
PlayerCommand CreateRaceModeStartRoundCommand();
PlayerCommand CreateRaceModeSaveBotScoresCommand(const std::vector<int>& scores, int playerScore);
/// Pays the place that was reached, once, however often it is sent.
PlayerCommand CreateRaceModeClaimRewardsCommand();
PlayerCommand CreateRaceModeLoggedFinishCommand();
void AddRaceCommands(CommandTable& commands);

/// The players whom a race may be run against. Nobody else knows them.
inline std::vector<std::int64_t> (*FindRaceRivals)() = [] { return std::vector<std::int64_t>(); };

} // namespace game
