#pragma once

#include "platform/core/Task.h"

namespace client {

/// Says that the match, round or puzzle that was asked for could not begin.
platform::Task<bool> TellMatchCannotBegin();

} // namespace client
