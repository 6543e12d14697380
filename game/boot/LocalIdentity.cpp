#include "game/boot/LocalIdentity.h"
#include "game/boot/TwoGamesDialog.h"

#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/GameFile.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/devices/Devices.h"
#include "platform/input/RecentInput.h"
#include "services/social/ProfileImageCache.h"
#include "simulation/SaveFiles.h"

namespace client {

namespace {
constexpr std::string_view accountKey = "GameAccountId";
platform::Preferences& GetPreferences() { return platform::Devices::Get().store.preferences; }

/// Whether the player has touched the game within the last minute.
bool IsPlaying() { return GameState::LoadComplete && platform::HadInputWithin(std::chrono::minutes(1)); }

/// Parses a player's id. Returns 0 if the text is invalid, or if this device has no save of that player.
std::int64_t ReadId(std::string_view text) {
    const auto id = ParseNumber<std::int64_t>(text);
    return id && *id > 0 && HasSave(*id) ? *id : 0;
}

/// Returns the player with the most recent save file; 0 if there is none.
std::int64_t FindLastPlayer() {
    std::int64_t last = 0;
    std::filesystem::file_time_type lastWriteTime;
    std::error_code error;
    for (const auto& entry : std::filesystem::directory_iterator(SaveFolder(), error)) {
        const std::string name = entry.path().filename().string();
        if (!name.ends_with(SaveFiles::currentSave) && !name.ends_with(SaveFiles::previous)) continue;
        const std::int64_t id = ReadId(std::string_view(name).substr(0, name.find('.')));
        const auto time = entry.last_write_time(error);
        if (!id || (last && time <= lastWriteTime)) continue;
        last = id;
        lastWriteTime = time;
    }
    return last;
}
} // namespace

std::filesystem::path SaveFolder() {
    return platform::Devices::Get().store.Folder() / fmt::format("SaveData-{}", GameConstants::GameDataVersion);
}

std::filesystem::path PendingRequestsFile(std::int64_t player) {
    return platform::Devices::Get().store.Folder() / fmt::format("Letters-{}.json", player);
}

std::filesystem::path UnsentChatFile(std::int64_t player) {
    return platform::Devices::Get().store.Folder() / fmt::format("Lines-{}.json", player);
}

SaveSettings GetSaveSettings() {
    const Environment& environment = *Environment::Current;
    return {
        SaveFolder(),
        environment.DozoZaduSessionId(),
        environment.Setting("SaveSalt"),
        Environment::MainPlayerStateBlobName(),
        &GameTime::Now,
        [](const game::Player& here, const game::Player& elsewhere) { return TwoGamesDialog::Ask(here, elsewhere); },
        &IsPlaying};
}

bool HasSave(std::int64_t player) { return SaveFiles::HasSaveOf(SaveFolder(), player); }

std::int64_t FindLocalPlayer() {
    if (const auto accounts = IdentityFile::Load())
        if (const auto id = accounts->ActiveGameAccount(GameConstants::AppId)) return id;
    const std::string storedId = GetPreferences().GetString(accountKey);
    if (const auto id = ReadId(storedId)) return id;
    const bool wasForgotten = storedId.empty() && GetPreferences().HasKey(accountKey) && !IdentityFile::Exists();
    return wasForgotten ? 0 : FindLastPlayer();
}

std::int64_t GetOrCreateLocalPlayer() {
    std::int64_t id = FindLocalPlayer();
    if (id && IdentityFile::Load()) return id; // the player is signed in, so the identity file already contains the id
    if (!id) id = Random::Shared().Next(100'000'000, 1'000'000'000);
    GetPreferences().SetString(accountKey, std::to_string(id));
    GetPreferences().Save();
    return id;
}

void SaveFormerPlayerId() {
    const auto id = FindLocalPlayer();
    if (!id) return;
    GetPreferences().SetString(accountKey, std::to_string(id));
    GetPreferences().Save();
}

void RecordLostAccount(bool isLost) {
    if (isLost)
        GetPreferences().SetInt(lostAccountKey, 1);
    else
        GetPreferences().DeleteKey(lostAccountKey);
    GetPreferences().Save();
}

void ForgetDamagedAccount() {
    SaveFormerPlayerId(); // must come first, because the app may be closed before the next line
    RecordLostAccount(true);
    IdentityFile::Delete();
}

std::expected<void, std::string> MoveGameToAccount(std::int64_t account, const std::string& applicationVersion) {
    const std::int64_t formerPlayer = ReadId(GetPreferences().GetString(accountKey));
    if (!formerPlayer) return {};
    if (formerPlayer != account) {
        if (auto copied = PlayerSaves::CopyToId(GetSaveSettings(), formerPlayer, account, applicationVersion); !copied)
            return copied;
        if (ExistsWithLength(PendingRequestsFile(formerPlayer)))
            (void)MoveFile(PendingRequestsFile(formerPlayer), PendingRequestsFile(account));
    }
    // Forgets the former player only after the save was copied. If the game is closed before this, the next start
    // repeats the move.
    GetPreferences().SetString(accountKey, "");
    GetPreferences().Save();
    return {};
}

void DeleteGameOfAccount() {
    const auto accounts = IdentityFile::Load();
    const std::int64_t player = accounts ? accounts->ActiveGameAccount(GameConstants::AppId) : 0;
    if (!player) return;
    ProfileImageCache::DeleteStored(player);
    std::vector<std::filesystem::path> files{PendingRequestsFile(player), UnsentChatFile(player)};
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(SaveFolder(), ignored))
        if (entry.path().filename().string().starts_with(fmt::format("{}.", player))) files.push_back(entry.path());
    for (const auto& file : files) std::filesystem::remove(file, ignored);
}

void ForgetLocalIdentity() {
    IdentityFile::Delete();
    GetPreferences().SetString(accountKey, "");
    GetPreferences().Save();
}

void SignOut() {
    const auto accounts = IdentityFile::Load();
    const auto guestAccounts = accounts ? accounts->WithGuestActive() : std::nullopt;
    if (!guestAccounts || !IdentityFile::Save(*guestAccounts)) ForgetLocalIdentity();
}

} // namespace client
