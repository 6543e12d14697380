#pragma once

#include <expected>
#include <filesystem>
#include <string>

namespace client {

/// Compiles the source texts into the files that the game reads. Each sheet has a source file with lines "key <tab>
/// text". The English files are in the top folder. The files of every other language are in a folder named by the
/// language code. For each language, the output has one file with all texts, where missing translations are filled in
/// with English. The English sheets are also written separately, as a fallback. An error names the file and the line.
std::expected<void, std::string> PackTexts(const std::filesystem::path& sources, const std::filesystem::path& output);

} // namespace client
