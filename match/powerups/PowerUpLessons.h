#pragma once

#include "match/powerups/PowerUpOwner.h"

namespace client {

// An experiment shows newcomers the power-ups one by one, each in its own match. What comes later stays hidden.

/// Whether the player has been taught this one, or is about to be.
bool IsPowerUpTaught(const PowerUpOwner& owner, int etid);
/// Whether the bar is there at all.
bool IsPowerUpBarTaught(const PowerUpOwner& owner);
/// The video for coins comes last.
bool IsCoinVideoTaught(const PowerUpOwner& owner);
/// With it come a few coins for nothing, once.
bool AreFreeCoinsDue(const PowerUpOwner& owner);

} // namespace client
