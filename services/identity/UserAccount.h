#pragma once

#include "app/util/GameFile.h"
#include "app/util/Json.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace client {

enum class UserAccountCredentialType {
    UnknownCredentialType = 0,
    DeviceCredentials = 1,
    EmailCredentials = 2,
    AppleCredentials = 3,
    GoogleCredentials = 4,
    FacebookCredentials = 5
};

/// A credential with which a player can sign in to an account.
struct UserAccountCredentials {
    UserAccountCredentialType CredentialType = UserAccountCredentialType::UnknownCredentialType;
    std::string CredentialKey; ///< the email address, the device's secret key, or another provider's token
    std::string AssociatedEmail;
    bool IsVerified = false;
    std::int64_t CredentialId = 0;

    /// Returns the text that the settings show, such as "Google: robin@example.org".
    std::string GetAccountDescriptionText() const;
};

/// A user account's player in one app. `GameAccountId` is the player's id.
struct GameAccount {
    std::int64_t GameAccountId = 0;
    std::int64_t AppId = 0;
    std::string SessionToken;
};

struct UserAccount {
    std::int64_t UserAccountId = 0;
    std::string SessionToken;
    platform::Time SessionTokenExpires;
    std::vector<GameAccount> GameAccounts;
    std::vector<UserAccountCredentials> AccountCredentials;

    static UserAccount Parse(const json::object& members);
    json::object Serialize() const;

    const GameAccount* FindAccount(std::int64_t gameAccountId) const;
    const GameAccount* GetMostRecentAccountForGameId(std::int64_t appId) const;
    const UserAccountCredentials* GetFirstCredential(UserAccountCredentialType type) const;
    /// Returns the secret key with which this device signs in automatically. Empty if the account has none.
    std::string DeviceKey() const;
    /// Returns the account's email address, or "None".
    std::string Email() const;
    bool TokenExpired() const;
    /// Whether the account has a credential with which the player can also sign in on other devices.
    bool HasActiveNonDeviceCredential() const;
    std::string GetAccountCredentialsTypeForStats() const;
    /// Returns a text that describes how the player signs in. The settings show it. If there are several ways, it
    /// describes only one.
    std::string GetActiveAccountDescriptionText() const;
};

/// The accounts that are stored on this device: the active one and earlier ones.
struct LocalUserAccountState {
    std::vector<UserAccount> KnownUserAccounts;
    std::int64_t ActiveUserAccount = -1;
    /// The account of a guest who played on this device before another player signed in. -1 if there is none. Only this
    /// device has the key to that account.
    std::int64_t Guest = -1;
    /// The account that is to receive the guest's friends, team and matches. -1 if nothing has to be transferred.
    std::int64_t GuestTransferTarget = -1;
    /// Pairs of an app's id and the active game account in that app.
    std::vector<std::pair<std::int64_t, std::int64_t>> ActiveGameAccounts;
    /// The device keys of the player's accounts on this device, oldest first.
    std::vector<std::string> DeviceKeys;

    static std::expected<LocalUserAccountState, std::string> Parse(std::string_view text);
    std::string Serialize() const;

    const UserAccount* Find(std::int64_t userAccountId) const;
    const UserAccount* FindActive() const { return Find(ActiveUserAccount); }
    /// Returns the player's id in the app `appId`; 0 if there is none.
    std::int64_t ActiveGameAccount(std::int64_t appId) const;
    void Store(UserAccount account);
    void SetActiveGameAccount(std::int64_t appId, std::int64_t gameAccountId);
    void AddDeviceKey(std::string key);
    /// Signs out, and removes all accounts except the guest's. The guest's account is kept because it has no password
    /// to sign in again.
    void RemoveAllButGuest();
    /// Returns a state that contains only the guest's account, as the active one. Returns none if there is no guest, or
    /// if the guest is active already.
    std::optional<LocalUserAccountState> WithGuestActive() const;
};

/// The file that stores this device's accounts, and its backup copy.
namespace IdentityFile {
std::optional<LocalUserAccountState> Load();
/// Whether the file or its backup exists and is not empty. Both may still be unreadable.
bool Exists();
/// Writes the file. If that fails, for example because the disk is full, the old file is kept.
FileResult Save(const LocalUserAccountState& state);
void Delete();
} // namespace IdentityFile

} // namespace client
