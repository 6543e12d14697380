#pragma once

#include "protocol/values.pb.h"

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Returns the folder with the content that is packed with the game.
std::filesystem::path PackedContentFolder();

/// Copies the packed content to the folder `persistent` if the content has the required version. Returns an error if a
/// file cannot be read or written.
std::expected<void, std::string> InstallPackedContent(const std::filesystem::path& packed,
                                                      const std::filesystem::path& persistent,
                                                      const game::ApplicationVersion& requiredVersion);

} // namespace client
