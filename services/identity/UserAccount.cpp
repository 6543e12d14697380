#include "services/identity/UserAccount.h"

#include "app/util/HashUtils.h"
#include "app/util/Lists.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "ui/Loc.h"

#include <regex>

namespace client {

namespace {

template <class Read>
void ReadEach(const json::object& members, std::string_view key, const char* errorText, Read read) {
    const json::array* list = SafeGetList(members, key);
    for (const json::value& entry : list ? *list : json::array())
        if (entry.is_object())
            read(entry.get_object());
        else
            logger.Error("{}", errorText);
}

template <class Entry, class Id> void StoreById(Id Entry::* id, std::vector<Entry>& entries, Entry entry) {
    const auto existing = std::ranges::find(entries, entry.*id, id);
    if (existing == entries.end())
        entries.push_back(std::move(entry));
    else
        *existing = std::move(entry);
}

} // namespace

UserAccount UserAccount::Parse(const json::object& members) {
    UserAccount account{.UserAccountId = SafeGetLong(members, "AccountId"),
                        .SessionToken = SafeGetString(members, "sessionToken"),
                        .SessionTokenExpires = SafeGetDateTime(members, "sessionTokenExpires")};
    ReadEach(members, "gameAccounts", "Incorrect game account format", [&](const json::object& entry) {
        StoreById(
            &GameAccount::GameAccountId, account.GameAccounts,
            {SafeGetLong(entry, "GameAccountId"), SafeGetLong(entry, "AppId"), SafeGetString(entry, "sessionToken")});
    });
    ReadEach(members, "credentials", "Incorrect credential format", [&](const json::object& entry) {
        StoreById(&UserAccountCredentials::CredentialId, account.AccountCredentials,
                  {UserAccountCredentialType(SafeGetInt(entry, "credentialType")),
                   SafeGetString(entry, "credentialKey"), SafeGetString(entry, "associatedEmail"),
                   SafeGetBool(entry, "verified"), SafeGetLong(entry, "credentialId")});
    });
    return account;
}

json::object UserAccount::Serialize() const {
    json::array players, credentials;
    for (const GameAccount& player : GameAccounts)
        players.push_back(
            {{"GameAccountId", player.GameAccountId}, {"sessionToken", player.SessionToken}, {"AppId", player.AppId}});
    for (const UserAccountCredentials& credential : AccountCredentials)
        credentials.push_back({{"credentialId", credential.CredentialId},
                               {"credentialKey", credential.CredentialKey},
                               {"verified", credential.IsVerified},
                               {"credentialType", int(credential.CredentialType)}});
    const auto expires = std::chrono::duration_cast<std::chrono::seconds>(SessionTokenExpires - platform::UnixEpoch);
    return {{"AccountId", UserAccountId},
            {"sessionToken", SessionToken},
            {"sessionTokenExpires", expires.count()},
            {"gameAccounts", std::move(players)},
            {"credentials", std::move(credentials)}};
}

const GameAccount* UserAccount::FindAccount(std::int64_t gameAccountId) const {
    const auto found = std::ranges::find(GameAccounts, gameAccountId, &GameAccount::GameAccountId);
    return found == GameAccounts.end() ? nullptr : &*found;
}

const GameAccount* UserAccount::GetMostRecentAccountForGameId(std::int64_t appId) const {
    const auto found = std::ranges::find(GameAccounts, appId, &GameAccount::AppId);
    return found == GameAccounts.end() ? nullptr : &*found;
}

const UserAccountCredentials* UserAccount::GetFirstCredential(UserAccountCredentialType type) const {
    const auto found = std::ranges::find(AccountCredentials, type, &UserAccountCredentials::CredentialType);
    return found == AccountCredentials.end() ? nullptr : &*found;
}

std::string UserAccount::DeviceKey() const {
    const auto* device = GetFirstCredential(UserAccountCredentialType::DeviceCredentials);
    // In old accounts, the device's credential has the type UnknownCredentialType.
    if (!device) device = GetFirstCredential(UserAccountCredentialType::UnknownCredentialType);
    return device ? device->CredentialKey : "";
}

std::string UserAccount::Email() const {
    const auto* email = GetFirstCredential(UserAccountCredentialType::EmailCredentials);
    return email ? email->CredentialKey : "None";
}

bool UserAccount::TokenExpired() const { return platform::UtcClock::now() > SessionTokenExpires; }

bool UserAccount::HasActiveNonDeviceCredential() const {
    return std::ranges::any_of(AccountCredentials, [](const UserAccountCredentials& credential) {
        return credential.CredentialType != UserAccountCredentialType::DeviceCredentials;
    });
}

std::string UserAccount::GetAccountCredentialsTypeForStats() const {
    using enum UserAccountCredentialType;
    constexpr std::pair<UserAccountCredentialType, const char*> names[] = {{FacebookCredentials, "facebook"},
                                                                           {EmailCredentials, "email"},
                                                                           {GoogleCredentials, "google"},
                                                                           {AppleCredentials, "apple"}};
    for (const auto& [type, name] : names)
        if (GetFirstCredential(type)) return name;
    return "guest";
}

std::string UserAccountCredentials::GetAccountDescriptionText() const {
    using enum UserAccountCredentialType;
    std::string key = CredentialType == EmailCredentials      ? "account_login_info_email"
                      : CredentialType == AppleCredentials    ? "account_login_info_apple"
                      : CredentialType == GoogleCredentials   ? "account_login_info_google"
                      : CredentialType == FacebookCredentials ? "account_login_info_facebook"
                                                              : "account_login_info_unknown";
    const bool providesEmail = CredentialType == AppleCredentials || CredentialType == GoogleCredentials;
    if (providesEmail && !AssociatedEmail.empty()) key += "_email";
    return Loc::alize(game::General, key, {{"credentialKey", CredentialKey}, {"email", AssociatedEmail}});
}

std::string UserAccount::GetActiveAccountDescriptionText() const {
    using enum UserAccountCredentialType;
    for (const auto type : {AppleCredentials, GoogleCredentials, EmailCredentials, FacebookCredentials})
        if (const auto* credential = GetFirstCredential(type)) return credential->GetAccountDescriptionText();
    return Loc::alize(game::General, "account_login_info_unknown");
}

// --- The accounts that are stored on this device

std::expected<LocalUserAccountState, std::string> LocalUserAccountState::Parse(std::string_view text) {
    const auto members = ParseJsonObject(text);
    if (!members) return std::unexpected(members.error());
    const json::array* accounts = SafeGetList(*members, "KnownUserAccounts");
    const json::object* players = SafeGetDict(*members, "ActiveGameAccounts");
    if (!accounts || !players) return std::unexpected("KnownUserAccounts or ActiveGameAccounts is missing");
    LocalUserAccountState state;
    state.ActiveUserAccount = SafeGetLong(*members, "ActiveUserAccount", -1);
    state.Guest = SafeGetLong(*members, "Guest", -1);
    state.GuestTransferTarget = SafeGetLong(*members, "GuestsHeir", -1);
    for (const json::value& entry : *accounts) {
        if (!entry.is_object()) return std::unexpected("an account is not an object");
        state.Store(UserAccount::Parse(entry.get_object()));
    }
    for (const auto& [app, player] : *players) {
        const auto id = ParseNumber<std::int64_t>(app);
        if (!id || !player.is_int64()) return std::unexpected("invalid game account");
        state.SetActiveGameAccount(*id, player.get_int64());
    }
    state.DeviceKeys = *SafeGetStringList(*members, "DeviceKeys", std::vector<std::string>(), false);
    return state;
}

std::string LocalUserAccountState::Serialize() const {
    json::array accounts;
    for (const UserAccount& account : KnownUserAccounts) accounts.push_back(account.Serialize());
    json::object players;
    for (const auto& [app, player] : ActiveGameAccounts) players[std::to_string(app)] = player;
    return json::serialize(json::object{{"KnownUserAccounts", std::move(accounts)},
                                        {"ActiveUserAccount", ActiveUserAccount},
                                        {"Guest", Guest},
                                        {"GuestsHeir", GuestTransferTarget},
                                        {"ActiveGameAccounts", std::move(players)},
                                        {"DeviceKeys", json::array(DeviceKeys.begin(), DeviceKeys.end())}});
}

const UserAccount* LocalUserAccountState::Find(std::int64_t userAccountId) const {
    const auto found = std::ranges::find(KnownUserAccounts, userAccountId, &UserAccount::UserAccountId);
    return found == KnownUserAccounts.end() ? nullptr : &*found;
}

std::int64_t LocalUserAccountState::ActiveGameAccount(std::int64_t appId) const {
    const auto found = std::ranges::find(ActiveGameAccounts, appId, &std::pair<std::int64_t, std::int64_t>::first);
    return found == ActiveGameAccounts.end() ? 0 : found->second;
}

void LocalUserAccountState::Store(UserAccount account) {
    StoreById(&UserAccount::UserAccountId, KnownUserAccounts, std::move(account));
}

void LocalUserAccountState::SetActiveGameAccount(std::int64_t appId, std::int64_t gameAccountId) {
    StoreById(&std::pair<std::int64_t, std::int64_t>::first, ActiveGameAccounts, {appId, gameAccountId});
}

void LocalUserAccountState::AddDeviceKey(std::string key) {
    constexpr std::size_t maxKeys = 20;
    if (key.empty() || Contains(DeviceKeys, key)) return;
    // If the list is full, removes the second-oldest key. The oldest one is kept, since it belongs to the player's
    // original account.
    if (DeviceKeys.size() == maxKeys) DeviceKeys.erase(DeviceKeys.begin() + 1);
    DeviceKeys.push_back(std::move(key));
}

void LocalUserAccountState::RemoveAllButGuest() {
    const UserAccount* active = FindActive();
    if (active && !active->HasActiveNonDeviceCredential()) Guest = ActiveUserAccount;
    std::erase_if(KnownUserAccounts, [this](const UserAccount& account) { return account.UserAccountId != Guest; });
    DeviceKeys.clear();
    ActiveUserAccount = -1;
}

std::optional<LocalUserAccountState> LocalUserAccountState::WithGuestActive() const {
    const UserAccount* guest = Guest == ActiveUserAccount ? nullptr : Find(Guest);
    if (!guest) return {};
    LocalUserAccountState guestState{.ActiveUserAccount = Guest};
    guestState.Store(*guest);
    guestState.AddDeviceKey(guest->DeviceKey());
    for (const GameAccount& player : guest->GameAccounts)
        guestState.SetActiveGameAccount(player.AppId, player.GameAccountId);
    return guestState;
}

namespace IdentityFile {

namespace {
std::filesystem::path File() { return platform::Devices::Get().store.Folder() / "__identity.bin"; }
std::filesystem::path BackupFile() { return platform::Devices::Get().store.Folder() / "__identity_probe.bin"; }

/// Name of the preference that stores the checksum of the identity file. Without the checksum, a file with a changed
/// digit could lead to a wrong account. A file without a stored checksum is considered intact.
constexpr const char* checksumKey = "IdentityChecksum";

bool MatchesChecksum(std::string_view text) {
    const std::string checksum = platform::Devices::Get().store.preferences.GetString(checksumKey);
    return checksum.empty() || checksum == CreateMD5(text);
}

/// Finds the player's device keys in a damaged file, so that the game can sign in again. Ignores keys before the list
/// "DeviceKeys", since they may belong to other players. If the list is missing, returns a key only if the file
/// contains no other.
std::vector<std::string> FindDeviceKeys(const std::string& text) {
    static const std::regex guid("[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}");
    const std::size_t listStart = text.find(R"("DeviceKeys")");
    std::vector<std::string> keys;
    const auto begin = text.begin() + std::ptrdiff_t(listStart == text.npos ? 0 : listStart);
    for (std::sregex_iterator found(begin, text.end(), guid), end; found != end; ++found)
        if (!Contains(keys, found->str())) keys.push_back(found->str());
    if (listStart == text.npos && keys.size() > 1) keys.clear();
    return keys;
}
} // namespace

std::optional<LocalUserAccountState> Load() {
    // Content of a damaged file; used only if no intact file exists, since it is better than creating a new account.
    std::optional<LocalUserAccountState> damaged;
    for (const auto& path : {File(), BackupFile()}) {
        if (!ExistsWithLength(path)) continue;
        const auto text = ReadAllText(path);
        auto state = text ? LocalUserAccountState::Parse(*text) : std::unexpected(text.error());
        if (state && MatchesChecksum(*text)) return std::move(*state);
        logger.Error("Failed to parse identity file {}", state ? "whose checksum is wrong" : state.error());
        if (state && (!damaged || damaged->KnownUserAccounts.empty())) damaged = std::move(*state);
        if (damaged || !text) continue;
        if (auto keys = FindDeviceKeys(*text); !keys.empty()) damaged.emplace().DeviceKeys = std::move(keys);
    }
    return damaged;
}

FileResult Save(const LocalUserAccountState& state) {
    const std::string text = state.Serialize();
    for (const auto& path : {BackupFile(), File()}) {
        if (auto written = WritePrivateText(path, text); !written) return written;
        if (FileLength(path) < 1) return std::unexpected("DISK FULL");
    }
    auto& preferences = platform::Devices::Get().store.preferences;
    preferences.SetString(checksumKey, CreateMD5(text));
    preferences.Save();
    return {};
}

bool Exists() { return ExistsWithLength(File()) || ExistsWithLength(BackupFile()); }

void Delete() {
    std::error_code ignored;
    for (const auto& path : {BackupFile(), File()}) std::filesystem::remove(path, ignored);
}

} // namespace IdentityFile

} // namespace client
