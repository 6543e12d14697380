#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Compiles the source texts into the files that the game reads. The sources have a file for each sheet, with lines
/// "key <tab> text": English in the top folder, every other language in a folder named by its code. The output has a
/// table for every language, in which missing translations are English, and the English sheets as a fallback. The error
/// names the file and the line.
std::expected<void, std::string> PackTexts(const std::filesystem::path& sources, const std::filesystem::path& output);

} // namespace client
