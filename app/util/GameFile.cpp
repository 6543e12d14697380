#include "app/util/GameFile.h"

#include "app/util/StringUtils.h"

#include <fcntl.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace client {

namespace {

std::unexpected<std::string> Failure(std::string_view action, const fs::path& path, int error) {
    if (error == ENOSPC || error == EDQUOT) return std::unexpected("Disk full. Path " + path.string());
    return std::unexpected(fmt::format("Cannot {} {}: {}", action, path.string(), std::strerror(error)));
}

/// Writes and flushes; gives the error number, or 0.
int WriteThrough(const fs::path& path, std::string_view contents) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return errno;
    int error = 0;
    while (!contents.empty() && !error) {
        const ssize_t written = write(file, contents.data(), contents.size());
        if (written >= 0)
            contents.remove_prefix(written);
        else if (errno != EINTR)
            error = errno;
    }
    if (!error && fsync(file) != 0) error = errno;
    if (close(file) != 0 && !error) error = errno;
    return error;
}

} // namespace

FileResult WriteAllText(const fs::path& path, std::string_view contents, WriteBehaviour behaviour) {
    if (behaviour == WriteBehaviour::OutOfDiskSpace) return Failure("write", path, ENOSPC);
    if (behaviour == WriteBehaviour::Empty) contents = {};
    const fs::path beside = path.string() + ".new";
    if (const int error = WriteThrough(beside, contents)) {
        unlink(beside.c_str());
        return Failure("write", path, error);
    }
    return MoveFile(beside, path);
}

std::expected<std::string, std::string> ReadAllText(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::string contents{std::istreambuf_iterator(file), {}};
    if (!file.is_open() || file.bad() || fs::is_directory(path)) return Failure("read", path, errno);
    return contents;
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

std::optional<fs::path> PathInside(const fs::path& folder, std::string_view name) {
    if (name.empty() || name.contains('\0')) return {};
    const fs::path relative = fs::path(name).lexically_normal();
    if (relative.is_absolute() || *relative.begin() == ".." || !relative.has_filename() || relative == ".") return {};
    return folder / relative;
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
