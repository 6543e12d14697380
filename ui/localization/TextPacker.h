#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace client {

std::expected<void, std::string> PackTexts(const std::filesystem::path& sources, const std::filesystem::path& output);

} // namespace client
