#pragma once

namespace client {

/// Formats the number on a badge. The badge has room for two digits, so numbers above 99 become "99+".
inline std::string BadgeNumber(int count) { return count > 99 ? "99+" : std::to_string(count); }

} // namespace client
