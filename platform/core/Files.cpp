#include "platform/core/Files.h"

namespace platform {

std::expected<std::string, std::string> ReadFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::error_code error;
    if (!in || !std::filesystem::is_regular_file(file, error))
        return std::unexpected(fmt::format("{}: cannot be opened", file.string()));
    std::string bytes{std::istreambuf_iterator<char>(in), {}};
    if (in.bad()) return std::unexpected(fmt::format("{}: cannot be read", file.string()));
    return bytes;
}

const std::filesystem::path& AssetsFolder() {
    static const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "assets";
    return folder;
}

} // namespace platform
