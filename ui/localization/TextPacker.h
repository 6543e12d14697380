#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Compiles the source texts into the files that the game reads.
std::expected<void, std::string> PackTexts(const std::filesystem::path& sources, const std::filesystem::path& output);

} // namespace client
