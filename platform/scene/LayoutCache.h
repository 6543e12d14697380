#pragma once

namespace platform {

/// Makes the layouts that one engine has read available to the next engines of this program.
void CacheLayouts();

} // namespace platform
