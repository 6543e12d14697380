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

/// One way to prove that an account is one's own.
struct UserAccountCredentials {
    UserAccountCredentialType CredentialType = UserAccountCredentialType::UnknownCredentialType;
    std::string CredentialKey; ///< the address of an e-mail credential, a secret of the device's one
    std::string AssociatedEmail;
    bool IsVerified = false;
    std::int64_t CredentialId = 0;

    /// What the settings tell of it, such as "Google: robin@example.org".
    std::string GetAccountDescriptionText() const;
};

/// Who an account is in one of the maker's apps. Its id is the player's id.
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
    /// The secret by which this device gets in without its player; empty without one.
    std::string DeviceKey() const;
    /// "None" without one.
    std::string Email() const;
    bool TokenExpired() const;
    /// Whether the player has signed in with more than this device.
    bool HasActiveNonDeviceCredential() const;
    std::string GetAccountCredentialsTypeForStats() const;
    /// How the player has signed in, for the settings.
    std::string GetActiveAccountDescriptionText() const;
};

/// Who plays on this device, and who did before.
struct LocalUserAccountState {
    std::vector<UserAccount> KnownUserAccounts;
    std::int64_t ActiveUserAccount = -1;
    /// Who played here without an account until somebody signed in: nothing but this device leads back to his game.
    std::int64_t Guest = -1;
    /// The account that has yet to get the guest's friends, team and matches; -1 for none.
    std::int64_t GuestsHeir = -1;
    std::vector<std::pair<std::int64_t, std::int64_t>> ActiveGameAccounts; ///< by app
    /// Of all accounts that the player has had here, in their order: the service may lose one and have it again later.
    /// Ids do not tell them apart, since it gives those of a lost account to others.
    std::vector<std::string> DeviceKeys;

    static std::expected<LocalUserAccountState, std::string> Parse(std::string_view text);
    std::string Serialize() const;

    const UserAccount* Find(std::int64_t userAccountId) const;
    const UserAccount* FindActive() const { return Find(ActiveUserAccount); }
    /// 0 without one.
    std::int64_t ActiveGameAccount(std::int64_t appId) const;
    void Store(UserAccount account);
    void SetActiveGameAccount(std::int64_t appId, std::int64_t gameAccountId);
    void KeepDeviceKey(std::string key);
    /// Somebody else is about to sign in here. Whoever has an account comes back to it with his password alone.
    void Leave();
    /// The guest has his device again; none where nobody played before.
    std::optional<LocalUserAccountState> OfGuest() const;
};

/// The file that tells this device who it plays as. It has a copy, in case it gets damaged: without either, the next
/// start begins with a new account. Only its owner may read them.
namespace IdentityFile {
std::optional<LocalUserAccountState> Load();
/// Whether there is a file, also one that cannot be read.
bool IsThere();
/// Writes the file; a full disk costs nothing that was there.
FileResult Save(const LocalUserAccountState& state);
void Delete();
} // namespace IdentityFile

} // namespace client
