#pragma once

#include "match/powerups/PowerUpOwner.h"

namespace client {

// An experiment shows newcomers the power-ups one by one, each in its own match. Until that match, the power-up is
// hidden.

/// Starts the lessons, and grants the first power-ups to try out.
void BeginPowerUpLessons();
/// Begins the lesson that is due in this turn, if there is one.
void TeachPowerUp(const PowerUpOwner& owner);

/// Whether the player has reached the turn in which this power-up is taught. Also true for power-ups without a lesson,
/// and for players without lessons.
bool IsPowerUpTaught(const PowerUpOwner& owner, int etid);
/// Whether the lessons have reached the first power-up. From then on, the bar is visible.
bool IsPowerUpBarTaught(const PowerUpOwner& owner);
/// Whether the lessons have reached the video for coins, which comes last.
bool IsCoinVideoTaught(const PowerUpOwner& owner);
/// Whether the player has yet to receive the free coins that belong to the last lesson.
bool AreFreeCoinsDue(const PowerUpOwner& owner);

} // namespace client
