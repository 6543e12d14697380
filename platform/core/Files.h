#pragma once

#include <expected>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

/// Returns the whole file, or an error that names it.
std::expected<std::string, std::string> ReadFile(const std::filesystem::path& file);
/// Returns the line number of the byte at `offset`, for error messages.
int LineNumberAt(std::string_view text, std::ptrdiff_t offset);

/// The folder of pictures, layouts, sounds and texts, beside the program.
const std::filesystem::path& AssetsFolder();

/// Replaces a file atomically. Returns errno, or 0 on success.
int ReplaceFile(const std::filesystem::path& path, std::string_view contents, bool isPrivate = false);
/// Replaces a file without fsync, so it may be empty after a power cut.
int ReplaceFileQuickly(const std::filesystem::path& path, std::string_view contents);

/// Returns the path of a file in a folder. Returns none if the name leads out of the folder, as "../x" does, or names
/// no file. Use this for untrusted names.
std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name);

} // namespace platform
