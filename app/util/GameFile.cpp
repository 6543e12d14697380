#include "app/util/GameFile.h"

#include "platform/core/Files.h"

namespace fs = std::filesystem;

namespace client {

namespace {

std::unexpected<std::string> Failure(std::string_view action, const fs::path& path, int error) {
    if (error == ENOSPC || error == EDQUOT) return std::unexpected("Disk full. Path " + path.string());
    return std::unexpected(fmt::format("Cannot {} {}: {}", action, path.string(), std::strerror(error)));
}

} // namespace

FileResult WriteAllText(const fs::path& path, std::string_view contents, WriteBehaviour behaviour) {
    if (behaviour == WriteBehaviour::OutOfDiskSpace) return Failure("write", path, ENOSPC);
    if (behaviour == WriteBehaviour::Empty) contents = {};
    if (const int error = platform::ReplaceFile(path, contents)) return Failure("write", path, error);
    return {};
}

FileResult WritePrivateText(const fs::path& path, std::string_view contents) {
    if (const int error = platform::ReplaceFile(path, contents, true)) return Failure("write", path, error);
    return {};
}

FileResult MoveFile(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::rename(from, to, error);
    if (error == std::errc::cross_device_link) {
        fs::copy_file(from, to, fs::copy_options::overwrite_existing, error);
        if (!error) fs::remove(from, error);
    }
    if (error) return Failure("move " + from.string() + " to", to, error.value());
    return {};
}

std::uintmax_t FileLength(const fs::path& path) {
    std::error_code error;
    const auto length = fs::file_size(path, error);
    return error ? 0 : length;
}

bool ExistsWithLength(const fs::path& path) { return FileLength(path) > 0; }

bool IsHDFull(std::string_view error) {
    return !std::ranges::search(error, std::string_view("DISK FULL"), {}, [](char c) {
                return c >= 'a' && c <= 'z' ? char(c - 32) : c;
            }).empty();
}

std::vector<fs::path> GatherFiles(const fs::path& rootDir, bool includeMeta) {
    std::vector<fs::path> files, folders;
    for (const auto& entry : fs::directory_iterator(rootDir)) {
        if (entry.is_directory())
            folders.push_back(entry.path());
        else if (includeMeta || !entry.path().native().ends_with(".meta"))
            files.push_back(entry.path());
    }
    std::ranges::sort(files);
    std::ranges::sort(folders);
    for (const auto& folder : folders) std::ranges::move(GatherFiles(folder, includeMeta), std::back_inserter(files));
    return files;
}

} // namespace client
