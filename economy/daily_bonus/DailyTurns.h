#pragma once

#include "state/LivePlayer.h"

namespace game {

// Each turn that is played counts towards the steps of a daily bonus.

constexpr const char* DailyTurnsPlayed = "turns";

/// How many turns were played today; nothing while the player does not have the bonus.
int CountDailyTurns(const Player& player);
/// The steps of the bonus, all of them; how many of them were paid.
const DailyBonusTurnProgress* FindDailyTurnSteps(const LivePlayer& player);
int CountPaidDailyTurnSteps(const Player& player);

struct DailyTurns {
    int Played = 0, Needed = 0; // for the next step
};
/// None while there is no such bonus, and when all of its steps are reached before the latest turn.
std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player);

} // namespace game
