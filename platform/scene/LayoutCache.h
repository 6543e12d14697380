#pragma once

namespace platform {

/// Makes all engines of this process share the layouts that they load, so that each test does not read them again.
void CacheLayouts();

} // namespace platform
