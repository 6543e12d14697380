#pragma once

#include "state/LivePlayer.h"

namespace game {

// The steps of the daily bonus for turns. A step is a number of turns in one day, for which the player gets a reward.

constexpr const char* DailyTurnsPlayed = "turns";

/// Returns the turns played today; 0 if the player does not have the bonus.
int CountDailyTurns(const Player& player);
/// Returns the steps of the bonus; null if the content has none.
const DailyBonusTurnProgress* FindDailyTurnSteps(const LivePlayer& player);
int CountClaimedDailyTurnSteps(const Player& player);

struct DailyTurns {
    int Played = 0, NextStepTurns = 0; // turns played today, and turns needed for the next step
};
/// Returns the progress towards the next step of the daily bonus for turns. Returns none if the player does not have
/// this bonus, or has played more turns than the last step needs.
std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player);

} // namespace game
