#pragma once

#include "protocol/values.pb.h"

#include <filesystem>

namespace client {

/// Where the content that came with the program is: beside it.
std::filesystem::path PackedContentFolder();

/// Puts the content that came with the program where downloaded content is kept, if it is of the version that the game
/// needs: then nothing has to be downloaded. Whether it did.
bool InstallPackedContent(const std::filesystem::path& packed, const std::filesystem::path& persistent,
                          const game::ApplicationVersion& requiredVersion);

} // namespace client
