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

/// Simulates disk errors, for tests and developers.
enum class WriteBehaviour { Unknown = 0, Normal = 1, Empty = 2, OutOfDiskSpace = 3 };

/// The result of a file operation. After a failure, it contains the error message.
using FileResult = std::expected<void, std::string>;

/// Replaces a file atomically: after a crash it holds either the old contents or the new ones.
FileResult WriteAllText(const std::filesystem::path& path, std::string_view contents,
                        WriteBehaviour behaviour = WriteBehaviour::Normal);
/// Replaces a file atomically. Only its owner can read it, even while it is being written.
FileResult WritePrivateText(const std::filesystem::path& path, std::string_view contents);
inline std::expected<std::string, std::string> ReadAllText(const std::filesystem::path& path) {
    return platform::ReadFile(path);
}
/// Moves a file. If the target exists, overwrites it.
FileResult MoveFile(const std::filesystem::path& from, const std::filesystem::path& to);

/// Returns the size in bytes; 0 for a missing file.
std::uintmax_t FileLength(const std::filesystem::path& path);
bool ExistsWithLength(const std::filesystem::path& path);

/// Whether this error of a file operation means that the disk is full. The player can then free some space.
bool IsHDFull(std::string_view error);

using platform::PathInside;

/// Lists all files below a folder: its own first, then those of each subfolder. Skips .meta files unless `includeMeta`
/// is set.
std::vector<std::filesystem::path> GatherFiles(const std::filesystem::path& rootDir, bool includeMeta);

} // namespace client
