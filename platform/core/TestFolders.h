#pragma once

#include "platform/core/Files.h"

namespace platform {

/// Returns the checkout, for tests that read its `data` or its sources. In release builds `assets` is a folder of
/// links.
inline std::filesystem::path SourceFolder() {
    return std::filesystem::canonical(AssetsFolder() / "Main.xml").parent_path().parent_path();
}

} // namespace platform
