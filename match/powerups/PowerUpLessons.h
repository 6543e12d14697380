#pragma once

#include "match/powerups/PowerUpOwner.h"

namespace client {

// An experiment shows newcomers the power-ups one by one, each in its own match. Until that match, the power-up is
// hidden.

/// Starts the lessons, and grants the first power-ups to try out.
void BeginPowerUpLessons();
/// Begins the lesson that is due in this turn, if there is one. The lesson points at a power-up until the player taps
/// the power-up.
void TeachPowerUp(const PowerUpOwner& owner);

/// Whether the lesson about this power-up has begun. Also true if the player gets no lessons.
bool IsPowerUpTaught(const PowerUpOwner& owner, int etid);
/// Whether the lessons have reached the first power-up. Before that, the whole bar is hidden.
bool IsPowerUpBarTaught(const PowerUpOwner& owner);
/// Whether the lessons have reached the video for coins, which comes last.
bool IsCoinVideoTaught(const PowerUpOwner& owner);
/// Whether the player has yet to receive the free coins that belong to the last lesson.
bool AreFreeCoinsDue(const PowerUpOwner& owner);

} // namespace client
