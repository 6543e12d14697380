#pragma once

#include "state/LivePlayer.h"

namespace game {

// The daily bonus gives a reward for certain numbers of turns per day. Each of these numbers is called a step.
// `DailyTurnsPlayed` is the name of the counter for the turns played today.

constexpr const char* DailyTurnsPlayed = "turns";

/// Returns the turns played today; 0 if the player does not have the bonus.
int CountDailyTurns(const Player& player);
/// Returns the steps of the bonus; null if the content has none. CountClaimedDailyTurnSteps counts the claimed ones.
const DailyBonusTurnProgress* FindDailyTurnSteps(const LivePlayer& player);
int CountClaimedDailyTurnSteps(const Player& player);

struct DailyTurns {
    int Played = 0, Needed = 0; // turns played today, and turns needed for the next step
};
/// Returns the turns played today, and the turns needed for the next step. A step that needs exactly the number of
/// turns played still counts as the next one, even if it is already claimed. None if the player does not have the
/// bonus, or has played more turns than the last step needs.
std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player);

} // namespace game
