#pragma once

namespace platform {

/// Keeps layouts in memory for the next engine of this program, as long as it expects the same ones. For tests, which
/// start the game a thousand times: reading layouts takes most of a start.
void CacheLayouts();

} // namespace platform
