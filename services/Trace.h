#pragma once

#include <string>

namespace client {

/// Milestones of a start, for those who look into what went wrong on a player's device.
namespace Trace {
void Log(const std::string& line);
}

} // namespace client
