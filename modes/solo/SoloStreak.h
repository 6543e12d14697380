#pragma once

#include "platform/core/Task.h"

namespace client {

/// Offers to keep a lapsed streak, unless the player has already declined. Returns false if the player closes the offer
/// without a decision. The streak can then still be kept.
platform::Task<bool> OfferSoloStreak();

} // namespace client
