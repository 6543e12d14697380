#pragma once

namespace platform {

/// Makes the layouts that one engine has read available to the next engines of this program. Tests use this, since they
/// start the game a thousand times, and reading the layouts takes most of a start.
void CacheLayouts();

} // namespace platform
