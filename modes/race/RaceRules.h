#pragma once

#include "state/Commands.h"

namespace game {

// A race to a goal against four bots, whose scores change whenever the player's does. Its state is `race_mode_state`.

enum class RaceRound { NotStarted, Active, TimesUp, OverLost, OverPlaced };

/// The state of the race, as all screens show it.
struct RaceStanding {
    const RaceModeConfig* Config = nullptr; // null if there is no race now
    RaceRound Round = RaceRound::NotStarted;
    int Score = 0, Goal = 0;
    int Place = -1; // the player's place, from 0; -1 for none
    std::vector<std::int64_t> Rivals;
    std::vector<int> Scores, Places; // of the rivals
    Time StartedAt, EndsAt;
    bool IsClaimed = false;

    const RaceModeRewards* Reward() const {
        return Config && Place >= 0 && Place < Config->rewards_size() ? &Config->rewards(Place) : nullptr;
    }
    /// Whether the player reached the goal at a place with a prize. Any lower place has lost.
    bool IsWon() const { return Round == RaceRound::OverPlaced && Reward(); }
    bool HasReward() const { return IsWon() && !IsClaimed; }
};
/// `shownRaceStart` is the start time of a race on screen: its result is returned even if no races are open any more.
RaceStanding GetRaceStanding(const LivePlayer& player, Time now, Time shownRaceStart = {});

/// Returns the index of the race that can be started now, -1 for none.
int FindOpenRace(const LivePlayer& player, Time now);
/// Returns the rivals' new scores for the player's new score. They stay close to it, avoid ties, and reach the goal in
/// the order that was chosen at the start.
std::vector<int> MoveRivals(const RaceModeState& race, const RaceModeConfig& config, int score, int goal, Time now);

/// Starts a race against bots from FindRaceRivals().
PlayerCommand CreateRaceModeStartRoundCommand();
PlayerCommand CreateRaceModeSaveBotScoresCommand(const std::vector<int>& scores, int playerScore);
/// Grants the reward for the player's place once, even if the command is resent.
PlayerCommand CreateRaceModeClaimRewardsCommand();
PlayerCommand CreateRaceModeLoggedFinishCommand();
void AddRaceCommands(CommandTable& commands);

/// Returns the bots that can be rivals. Set by RegisterRaceMode().
inline std::vector<std::int64_t> (*FindRaceRivals)() = [] { return std::vector<std::int64_t>(); };

} // namespace game
