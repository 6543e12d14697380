#pragma once

#include "protocol/values.pb.h"

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Returns the folder of the content that is packed with the program.
std::filesystem::path PackedContentFolder();

/// Copies the packed content to the download folder if it is the version that the game needs, so that nothing has to be
/// downloaded. Returns the error, if any.
std::expected<void, std::string> InstallPackedContent(const std::filesystem::path& packed,
                                                      const std::filesystem::path& persistent,
                                                      const game::ApplicationVersion& requiredVersion);

} // namespace client
