#pragma once

#include <expected>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

/// A whole file, or why it cannot be read, with its name.
std::expected<std::string, std::string> ReadFile(const std::filesystem::path& file);
/// The number of the line in which that byte of a text stands, for telling where a file is wrong.
int LineAt(std::string_view text, std::ptrdiff_t offset);

/// Where pictures, layouts, sounds and texts are: beside the program.
const std::filesystem::path& AssetsFolder();

/// Replaces a file as a whole: whatever happens meanwhile, it holds either the old contents or the new ones.
/// Gives the error number, or 0. A private file can be read by its owner only.
int ReplaceFile(const std::filesystem::path& path, std::string_view contents, bool isPrivate = false);
/// Replaces a file without waiting for the disk, which can take longer than a frame: for what is written often. Only a
/// power cut may leave the file empty.
int ReplaceFileQuickly(const std::filesystem::path& path, std::string_view contents);

/// The path of a file in a folder; none for a name that would lead out of it. For every name from outside.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);

} // namespace platform
