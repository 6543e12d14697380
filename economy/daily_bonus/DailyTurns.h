#pragma once

#include "state/LivePlayer.h"

namespace game {

// Progress key that counts the turns played today. The daily bonus gives a reward at certain numbers of turns, its
// steps.

constexpr const char* DailyTurnsPlayed = "turns";

/// Returns the turns played today; 0 if the player does not have the bonus.
int CountDailyTurns(const Player& player);
/// Returns all steps of the bonus; CountClaimedDailyTurnSteps counts the claimed ones.
const DailyBonusTurnProgress* FindDailyTurnSteps(const LivePlayer& player);
int CountClaimedDailyTurnSteps(const Player& player);

struct DailyTurns {
    int Played = 0, Needed = 0; // turns played since the last step, and turns needed for the next one
};
/// Returns the progress towards the next step. A reached step is returned until its reward is claimed. None if the
/// player does not have the bonus, or has claimed all steps.
std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player);

} // namespace game
