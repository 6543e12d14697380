#pragma once

namespace platform {

/// Layouts that were read serve the next engine of this program as well, as long as it expects the same ones. For
/// tests, which start the game a thousand times: reading them is most of a start.
void KeepLayouts();

} // namespace platform
