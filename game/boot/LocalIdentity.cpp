#include "game/boot/LocalIdentity.h"

#include "app/util/StringUtils.h"
#include "platform/devices/Devices.h"

#include <random>

namespace client {

namespace {
constexpr std::string_view accountKey = "GameAccountId";
platform::Preferences& Stored() { return platform::Devices::Get().store.preferences; }
} // namespace

std::int64_t IdentifyLocally() {
    if (const auto known = ParseNumber<std::int64_t>(Stored().GetString(accountKey)); known && *known > 0)
        return *known;
    std::random_device source;
    const std::int64_t id = std::uniform_int_distribution<std::int64_t>(1'000'000, 999'999'999)(source);
    Stored().SetString(accountKey, std::to_string(id));
    Stored().Save();
    return id;
}

void ForgetLocalIdentity() {
    Stored().SetString(accountKey, "");
    Stored().Save();
}

} // namespace client
