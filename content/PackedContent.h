#pragma once

#include "protocol/values.pb.h"

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Returns the folder with the content that is packed with the game.
std::filesystem::path PackedContentFolder();

/// Does nothing if the packed content does not have the required version.
std::expected<void, std::string> InstallPackedContent(const std::filesystem::path& packed,
                                                      const std::filesystem::path& persistent,
                                                      const game::ApplicationVersion& requiredVersion);

} // namespace client
