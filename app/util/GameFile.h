#pragma once

#include <cstdint>
#include <expected>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Files.h"

namespace client {

/// Lets tests and developers see what happens when the disk fails.
enum class WriteBehaviour { Unknown = 0, Normal = 1, Empty = 2, OutOfDiskSpace = 3 };

/// The error of a file operation, for the log and for IsHDFull.
using FileResult = std::expected<void, std::string>;

/// Replaces a file as a whole: whatever happens meanwhile, it holds either the old contents or the new ones.
FileResult WriteAllText(const std::filesystem::path& path, std::string_view contents,
                        WriteBehaviour behaviour = WriteBehaviour::Normal);
/// Replaces a file that only its owner may read, at no moment anybody else.
FileResult WritePrivateText(const std::filesystem::path& path, std::string_view contents);
inline std::expected<std::string, std::string> ReadAllText(const std::filesystem::path& path) {
    return platform::ReadFile(path);
}
/// Replaces what is at the target.
FileResult MoveFile(const std::filesystem::path& from, const std::filesystem::path& to);

/// 0 for a missing file.
std::uintmax_t FileLength(const std::filesystem::path& path);
bool ExistsWithLength(const std::filesystem::path& path);

/// Whether an error says that the disk is full, which the player can do something about.
bool IsHDFull(std::string_view error);

using platform::PathInside;

/// Every file below a folder: its own ones first, then each subfolder's. The editor's side files (.meta) on request.
std::vector<std::filesystem::path> GatherFiles(const std::filesystem::path& rootDir, bool includeMeta);

} // namespace client
