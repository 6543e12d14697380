#include "game/boot/LocalIdentity.h"
#include "game/boot/TwoGamesDialog.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/StringUtils.h"
#include "platform/devices/Devices.h"
#include "services/identity/UserAccount.h"

#include <random>

namespace client {

namespace {
constexpr std::string_view accountKey = "GameAccountId";
platform::Preferences& Stored() { return platform::Devices::Get().store.preferences; }

/// The saves keep a note of the player last created: it helps when the preferences are lost.
std::filesystem::path Pointer() { return SaveFolder() / "active_player.txt"; }

constexpr std::int64_t least = 100'000'000, most = 999'999'999; // half a number is no id

std::int64_t ReadId(std::string_view text) {
    const auto id = ParseNumber<std::int64_t>(text);
    return id && *id >= least ? *id : 0;
}

/// Whose save was written last; 0 where there is none.
std::int64_t FindLastPlayer() {
    std::int64_t last = 0;
    std::filesystem::file_time_type written;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(SaveFolder(), error)) {
        const std::string name = entry.path().filename().string();
        const std::size_t end = name.find('.');
        const std::string_view ending = std::string_view(name).substr(std::min(end, name.size()));
        const std::int64_t id = ReadId(std::string_view(name).substr(0, end));
        if (!id || (ending != ".bytes" && ending != ".bytes.previous") || !ExistsWithLength(entry.path())) continue;
        const auto time = entry.last_write_time(error);
        if (last && time <= written) continue;
        last = id;
        written = time;
    }
    return last;
}
} // namespace

std::filesystem::path SaveFolder() {
    return platform::Devices::Get().store.Folder() / fmt::format("SaveData-{}", GameConstants::GameDataVersion);
}

SaveSettings GetSaveSettings() {
    const Environment& environment = *Environment::Current;
    return {
        SaveFolder(),
        environment.DozoZaduSessionId(),
        environment.Setting("SaveSalt"),
        Environment::MainPlayerStateBlobName(),
        &GameTime::Now,
        [](const game::Player& here, const game::Player& elsewhere) { return TwoGamesDialog::Ask(here, elsewhere); }};
}

std::int64_t FindLocalPlayer() {
    if (const auto accounts = IdentityFile::Load())
        if (const auto id = accounts->ActiveGameAccount(GameConstants::AppId)) return id;
    return ReadId(Stored().GetString(accountKey));
}

std::int64_t IdentifyLocally() {
    if (const auto id = FindLocalPlayer()) return id;
    const std::string known = Stored().GetString(accountKey);
    std::int64_t id = ReadId(ReadAllText(Pointer()).value_or(""));
    const bool wasForgotten = known.empty() && Stored().HasKey(accountKey);
    if (!id && !wasForgotten) id = FindLastPlayer();
    std::random_device source;
    if (!id) id = std::uniform_int_distribution<std::int64_t>(least, most)(source);
    Stored().SetString(accountKey, std::to_string(id));
    Stored().Save();
    return id;
}

std::expected<void, std::string> BringAlongFormerPlayer(std::int64_t account, const std::string& applicationVersion) {
    const std::int64_t former = ReadId(Stored().GetString(accountKey));
    if (!former) return {};
    if (former != account)
        if (auto passed = PlayerSaves::PassOn(GetSaveSettings(), former, account, applicationVersion); !passed)
            return passed;
    // Last, so that a start that ends before this does it again.
    Stored().SetString(accountKey, "");
    Stored().Save();
    return {};
}

void ForgetLocalIdentity() {
    IdentityFile::Delete();
    Stored().SetString(accountKey, "");
    Stored().Save();
    std::error_code ignored;
    std::filesystem::remove(Pointer(), ignored);
}

} // namespace client
