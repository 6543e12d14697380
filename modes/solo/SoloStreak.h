#pragma once

#include "platform/core/Task.h"

namespace client {

/// Offers to keep a lapsed streak, if there is one and the player has not let it go. False when he closes the offer
/// without an answer: the streak still waits for one.
platform::Task<bool> OfferSoloStreak();

} // namespace client
