#pragma once

namespace client {

/// What a badge says of so many: it has room for two digits.
inline std::string BadgeNumber(int count) { return count > 99 ? "99+" : std::to_string(count); }

} // namespace client
