#include "game/boot/LocalIdentity.h"

#include "app/GameConstants.h"
#include "app/util/GameFile.h"
#include "app/util/StringUtils.h"
#include "platform/devices/Devices.h"

#include <random>

namespace client {

namespace {
constexpr std::string_view accountKey = "GameAccountId";
platform::Preferences& Stored() { return platform::Devices::Get().store.preferences; }

/// The saves keep a note of the player last created: it helps when the preferences are lost.
std::filesystem::path Pointer() { return SaveFolder() / "active_player.txt"; }
} // namespace

std::filesystem::path SaveFolder() {
    return platform::Devices::Get().store.Folder() / fmt::format("SaveData-{}", GameConstants::GameDataVersion);
}

std::int64_t IdentifyLocally() {
    constexpr std::int64_t least = 100'000'000, most = 999'999'999; // half a number is no id
    const auto read = [](std::string_view text) {
        const auto id = ParseNumber<std::int64_t>(text);
        return id && *id >= least ? *id : 0;
    };
    if (const auto known = read(Stored().GetString(accountKey))) return known;
    std::int64_t id = read(ReadAllText(Pointer()).value_or(""));
    std::random_device source;
    if (!id) id = std::uniform_int_distribution<std::int64_t>(least, most)(source);
    Stored().SetString(accountKey, std::to_string(id));
    Stored().Save();
    return id;
}

void ForgetLocalIdentity() {
    Stored().SetString(accountKey, "");
    Stored().Save();
    std::error_code ignored;
    std::filesystem::remove(Pointer(), ignored);
}

} // namespace client
