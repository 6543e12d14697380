#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace platform {

/// A whole file, or why it cannot be read, with its name.
std::expected<std::string, std::string> ReadFile(const std::filesystem::path& file);

/// Where pictures, layouts, sounds and texts are: beside the program.
const std::filesystem::path& AssetsFolder();

} // namespace platform
