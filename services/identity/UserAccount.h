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

/// A credential for signing in to an account.
struct UserAccountCredentials {
    UserAccountCredentialType CredentialType = UserAccountCredentialType::UnknownCredentialType;
    std::string CredentialKey; ///< the email address, or the device's secret key
    std::string AssociatedEmail;
    bool IsVerified = false;
    std::int64_t CredentialId = 0;

    /// The text in the settings, such as "Google: robin@example.org".
    std::string GetAccountDescriptionText() const;
};

/// An account's player in one of the apps. Its id is the player's id.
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
    /// The secret key with which this device signs in by itself; empty without one.
    std::string DeviceKey() const;
    /// The email address; "None" without one.
    std::string Email() const;
    bool TokenExpired() const;
    /// Whether the player can sign in on other devices too.
    bool HasActiveNonDeviceCredential() const;
    std::string GetAccountCredentialsTypeForStats() const;
    /// How the player has signed in, for the settings.
    std::string GetActiveAccountDescriptionText() const;
};

/// The accounts of this device: the active one, and those before it.
struct LocalUserAccountState {
    std::vector<UserAccount> KnownUserAccounts;
    std::int64_t ActiveUserAccount = -1;
    /// The guest who played here until another player signed in. Only this device has the key to that account.
    std::int64_t Guest = -1;
    /// The account to which the guest's friends, team and matches still have to move; -1 for none.
    std::int64_t GuestTransferTarget = -1;
    std::vector<std::pair<std::int64_t, std::int64_t>> ActiveGameAccounts; ///< by app
    /// The keys of all accounts that the player has had here, oldest first, as the service may lose an account and
    /// restore it later. Ids would not identify them, since those of lost accounts are reused.
    std::vector<std::string> DeviceKeys;

    static std::expected<LocalUserAccountState, std::string> Parse(std::string_view text);
    std::string Serialize() const;

    const UserAccount* Find(std::int64_t userAccountId) const;
    const UserAccount* FindActive() const { return Find(ActiveUserAccount); }
    /// The player's id in that app; 0 if there is none.
    std::int64_t ActiveGameAccount(std::int64_t appId) const;
    void Store(UserAccount account);
    void SetActiveGameAccount(std::int64_t appId, std::int64_t gameAccountId);
    void AddDeviceKey(std::string key);
    /// Prepares for another player. Only a guest's account stays, as other players can sign in again with their
    /// password.
    void RemoveAllButGuest();
    /// The state with the guest as the active player; none without a guest.
    std::optional<LocalUserAccountState> WithGuestActive() const;
};

/// The file with this device's accounts, and a copy in case it gets damaged. Without either, the next start creates a
/// new account. Only the user can read them.
namespace IdentityFile {
std::optional<LocalUserAccountState> Load();
/// Whether there is a file, even an unreadable one.
bool Exists();
/// If the disk is full, the old file stays.
FileResult Save(const LocalUserAccountState& state);
void Delete();
} // namespace IdentityFile

} // namespace client
