#pragma once

#include <expected>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

/// Returns the whole file, or an error that names it.
std::expected<std::string, std::string> ReadFile(const std::filesystem::path& file);
/// Returns the number of the line that contains that byte, for error messages.
int LineAt(std::string_view text, std::ptrdiff_t offset);

/// The folder of pictures, layouts, sounds and texts, beside the program.
const std::filesystem::path& AssetsFolder();

/// Replaces a file atomically: after a crash it holds either the old contents or the new ones. Returns errno, or 0 on
/// success. Only its owner can read a private file.
int ReplaceFile(const std::filesystem::path& path, std::string_view contents, bool isPrivate = false);
/// Replaces a file without fsync, which can take longer than a frame: for frequent writes. A power cut may leave the
/// file empty.
int ReplaceFileQuickly(const std::filesystem::path& path, std::string_view contents);

/// Returns the path of a file in a folder; none for a name that leads out of it. For untrusted names.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);

} // namespace platform
