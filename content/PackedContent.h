#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Where the content that came with the program is: beside it.
std::filesystem::path PackedContentFolder();

/// Puts the packed content where downloaded content is kept, unless something newer is there. A first start then needs
/// no network. Called before the manifest is loaded.
std::expected<void, std::string> InstallPackedContent(const std::filesystem::path& packed,
                                                      const std::filesystem::path& persistent);

} // namespace client
