#pragma once

#include "platform/core/Files.h"

namespace platform {

/// Returns the root of the source tree, for tests that read its `data` or its sources. Follows the link of a file in
/// `assets`, because in release builds only the files in that folder are links, not the folder itself.
inline std::filesystem::path SourceFolder() {
    return std::filesystem::canonical(AssetsFolder() / "Main.xml").parent_path().parent_path();
}

} // namespace platform
