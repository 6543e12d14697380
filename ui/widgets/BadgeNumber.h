#pragma once

namespace client {

/// Formats the number on a badge, which has room for two digits.
inline std::string BadgeNumber(int count) { return count > 99 ? "99+" : std::to_string(count); }

} // namespace client
