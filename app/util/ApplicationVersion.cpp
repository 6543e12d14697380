#include "app/util/ApplicationVersion.h"

#include "app/util/StringUtils.h"
#include "platform/core/Log.h"

namespace game {

namespace {

auto Numbers(const ApplicationVersion& version) {
    return std::tuple(version.major_version(), version.minor_version(), version.build_version());
}

} // namespace

std::optional<ApplicationVersion> ParseApplicationVersion(std::string_view text) {
    std::vector<std::int32_t> numbers;
    for (const auto piece : std::views::split(text, '.') | std::views::take(3))
        if (const auto number = client::ParseNumber<std::int32_t>(std::string_view(piece))) numbers.push_back(*number);
    if (numbers.size() < 3) {
        logger.Error("Caught parse exception parsing application version from {} Setting to 0.0.0 not three numbers",
                     text);
        return {};
    }
    ApplicationVersion version;
    version.set_major_version(numbers[0]);
    version.set_minor_version(numbers[1]);
    version.set_build_version(numbers[2]);
    return version;
}

std::string ToVersionString(const ApplicationVersion& version) {
    const int build = version.build_version();
    return fmt::format("{}.{}.{}{}", version.major_version(), version.minor_version(),
                       build < 10    ? "00"
                       : build < 100 ? "0"
                                     : "",
                       build);
}

bool IsAtleast(const ApplicationVersion& version, const ApplicationVersion& other) {
    return Numbers(version) >= Numbers(other);
}
bool IsAtleast(const ApplicationVersion& version, std::string_view other) {
    return IsAtleast(version, ParseApplicationVersion(other).value_or(ApplicationVersion()));
}
bool IsAfter(const ApplicationVersion& version, const ApplicationVersion& other) {
    return Numbers(version) > Numbers(other);
}
bool IsExactly(const ApplicationVersion& version, const ApplicationVersion& other) {
    return Numbers(version) == Numbers(other);
}

} // namespace game
