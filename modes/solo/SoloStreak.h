#pragma once

#include "platform/core/Task.h"

namespace client {

/// Offers to keep a lapsed streak, if there is one and the player has not declined. Returns false if the player closes
/// the offer without an answer; the streak then remains undecided.
platform::Task<bool> OfferSoloStreak();

} // namespace client
