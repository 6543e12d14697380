#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Makes what the game reads from the texts that we write: a file for each sheet, lines "key <tab> text", with English
/// on top and each other language in a folder named by its code. The game gets English sheets for emergencies and a
/// table for every language; what is not translated yet stays English there. The error names the file and the line.
std::expected<void, std::string> PackTexts(const std::filesystem::path& sources, const std::filesystem::path& output);

} // namespace client
