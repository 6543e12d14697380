#pragma once

#include "match/powerups/PowerUpOwner.h"

namespace client {

// An experiment shows newcomers the power-ups one by one, each in its own match. What comes later stays hidden.

/// The first ones to try them with, as soon as the lessons are there for him.
void BeginPowerUpLessons();
/// The lesson that is due in this turn: it points at a power-up until he taps it.
void TeachPowerUp(const PowerUpOwner& owner);

/// Whether the player has been taught this one, or is about to be.
bool IsPowerUpTaught(const PowerUpOwner& owner, int etid);
/// Whether the bar is there at all.
bool IsPowerUpBarTaught(const PowerUpOwner& owner);
/// The video for coins comes last.
bool IsCoinVideoTaught(const PowerUpOwner& owner);
/// Whether the lesson about the video for coins brings a few of them for nothing, once.
bool AreFreeCoinsDue(const PowerUpOwner& owner);

} // namespace client
