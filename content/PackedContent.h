#pragma once

#include "protocol/values.pb.h"

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Where the content that came with the program is: beside it.
std::filesystem::path PackedContentFolder();

/// Puts the content that came with the program where downloaded content is kept, if it is of the version that the game
/// needs: then nothing has to be downloaded. The error says why it could not be put there.
std::expected<void, std::string> InstallPackedContent(const std::filesystem::path& packed,
                                                      const std::filesystem::path& persistent,
                                                      const game::ApplicationVersion& requiredVersion);

} // namespace client
