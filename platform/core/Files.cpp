#include "platform/core/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

int LineNumberAt(std::string_view text, std::ptrdiff_t offset) {
    text = text.substr(0, size_t(std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text))));
    int line = 1;
    // Searches with `find`, which is fast even in a debug build. This matters because layouts need the line number of
    // each component.
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos; ++at) ++line;
    return line;
}

std::expected<std::string, std::string> ReadFile(const std::filesystem::path& file) {
    const auto failure = [&](const char* how) { return std::unexpected(fmt::format("{}: {}", file.string(), how)); };
    // O_NONBLOCK: otherwise opening a pipe without a writer would block.
    const int descriptor = open(file.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    struct stat status{};
    if (descriptor < 0 || fstat(descriptor, &status) != 0 || !S_ISREG(status.st_mode)) {
        if (descriptor >= 0) close(descriptor);
        return failure("cannot be opened");
    }
    std::string bytes(size_t(status.st_size), '\0');
    size_t bytesRead = 0;
    ssize_t lastRead = 0;
    while (bytesRead < bytes.size() &&
           (lastRead = read(descriptor, bytes.data() + bytesRead, bytes.size() - bytesRead)) > 0)
        bytesRead += size_t(lastRead);
    close(descriptor);
    if (lastRead < 0) return failure("cannot be read");
    bytes.resize(bytesRead);
    return bytes;
}

const std::filesystem::path& AssetsFolder() {
    static const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets";
    return folder;
}

namespace {

/// Overwrites or creates a file. Returns errno, or 0 on success.
int Write(const char* path, std::string_view contents, bool isPrivate, bool usesFsync) {
    const int file = open(path, O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, isPrivate ? 0600 : 0644);
    if (file < 0) return errno;
    // open() sets the permissions only if it creates the file. The file may already exist with other permissions, for
    // example after a crash.
    if (isPrivate) fchmod(file, 0600);
    int error = 0;
    while (!contents.empty() && !error) {
        const ssize_t written = write(file, contents.data(), contents.size());
        if (written >= 0)
            contents.remove_prefix(written);
        else if (errno != EINTR)
            error = errno;
    }
    if (!error && usesFsync && fsync(file) != 0) error = errno;
    if (close(file) != 0 && !error) error = errno;
    return error;
}

int Replace(const std::filesystem::path& path, std::string_view contents, bool isPrivate, bool usesFsync) {
    const std::string temporaryFile = path.string() + ".new";
    int error = Write(temporaryFile.c_str(), contents, isPrivate, usesFsync);
    if (!error && rename(temporaryFile.c_str(), path.c_str()) != 0) error = errno;
    if (error) unlink(temporaryFile.c_str());
    return error;
}

} // namespace

int ReplaceFile(const std::filesystem::path& path, std::string_view contents, bool isPrivate) {
    return Replace(path, contents, isPrivate, true);
}

int ReplaceFileQuickly(const std::filesystem::path& path, std::string_view contents) {
    return Replace(path, contents, false, false);
}

std::optional<std::filesystem::path> PathInside(const std::filesystem::path& folder, std::string_view name) {
    if (name.empty() || name.contains('\0')) return {};
    const std::filesystem::path relative = std::filesystem::path(name).lexically_normal();
    if (relative.is_absolute() || *relative.begin() == ".." || !relative.has_filename() || relative == ".") return {};
    return folder / relative;
}

} // namespace platform
