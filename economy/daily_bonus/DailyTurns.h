#pragma once

#include "state/LivePlayer.h"

namespace game {

// Each turn that is played counts towards the steps of a daily bonus.

constexpr const char* DailyTurnsPlayed = "turns";

/// Returns the turns played today; 0 if the player does not have the bonus.
int CountDailyTurns(const Player& player);
/// Returns all steps of the bonus; CountClaimedDailyTurnSteps counts the claimed ones.
const DailyBonusTurnProgress* FindDailyTurnSteps(const LivePlayer& player);
int CountClaimedDailyTurnSteps(const Player& player);

struct DailyTurns {
    int Played = 0, Needed = 0; // turns towards the next step
};
/// Returns the progress towards the next step, or towards one just reached. None without the bonus, or after its last
/// step.
std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player);

} // namespace game
