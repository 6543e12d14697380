#pragma once

#include "platform/core/Task.h"

namespace client {

/// Offers to keep a lapsed streak, if there is one and the player has not let it go. Ends with his answer.
platform::Task<bool> OfferSoloStreak();

} // namespace client
