#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/identity/UserAccount.h"

namespace client {

/// Errors of the identity service, besides those of all services.
namespace UserAccountErrorCodes {
constexpr int DuplicateEmailError = int(game::Refusal::EmailTaken), UnknownEmail = int(game::Refusal::UnknownEmail),
              AccountNotFound = int(game::Refusal::AccountNotFound),
              AccountRecoveryFailed = int(game::Refusal::DeviceKeyLost),
              AccountDeleted = int(game::Refusal::AccountDeleted),
              PasswordChanged = int(game::Refusal::PasswordChanged), LinkIsOver = int(game::Refusal::LinkIsOver),
              GuestStays = int(game::Refusal::GuestStays);
}

/// The result of an account's action. Members that the answer lacks stay empty.
struct AccountResult {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    std::optional<UserAccount> UpdatedUserAccount;
    std::optional<GameAccount> NewGameAccount;
    bool DidSwitchAccounts = false; ///< the game has to restart, to load the other player
    bool IsNewAccount = false;
    std::string PlayerOverrides;
    std::string FileError; ///< why the device could not store what the service has accepted

    /// Whether the request timed out, so that its outcome is unknown.
    bool IsUnanswered() const { return ErrorCode == ServiceError::RequestTimedOutErrorCode; }
};

enum class IdentifyUserResultCode {
    NewInstall = 0,
    HasUserAccountButNoneActive = 1,
    HasUserAccountButNoActiveGameAccount = 2,
    ActiveAccount = 3,
    ErrorOccurred = 4
};

struct IdentifyUserResult {
    IdentifyUserResultCode ResultCode = IdentifyUserResultCode::NewInstall;
    int ErrorCode = ServiceError::OK;
    std::string PlayerOverrides; ///< diagnostic switches for this player alone, as JSON
    std::string FileError;
};

/// Identifies the player at the start, and performs all account actions.
class UserAccountManager : public platform::Object {
public:
    void Init(std::string experimentState, std::string appVersion);

    /// Signs in to this device's account, or creates one. If the service has lost the account, the player gets another,
    /// and returns to the old one once the service knows it again.
    platform::Task<IdentifyUserResult> Identify(std::int64_t gameId, bool autoCreateAnonAccount);
    /// Called when the player gets another account, before the device stores it.
    std::function<void()> OnAccountReplaced;

    const std::optional<UserAccount>& ActiveAccount() const { return activeAccount; }
    const std::optional<GameAccount>& ActiveGameAccount() const { return activeGameAccount; }
    /// Whether a guest played here before another player signed in.
    bool HasGuest() const { return localAccountState.WithGuestActive().has_value(); }
    /// Makes the guest's account the active one from the next start on.
    FileResult SwitchToGuest();
    /// Identifies the player to the other services.
    ServiceCaller Caller() const { return MakeCaller(activeAccount, activeGameAccount); }

    /// Called before a guest signs in to another account. The returned `game` moves the saved game. It runs once the
    /// device has stored the new account: if the program ends before that, nothing has changed. If it is missing or
    /// fails, the player stays a guest.
    struct GuestTransfer {
        std::function<FileResult()> game;
        bool movesFriends = false; ///< the team and matches move too
    };
    std::function<platform::Task<GuestTransfer>(ServiceCaller next, std::int64_t playerId)> PrepareGuestTransfer;

    /// Moves the friends, team and matches of the guest who signed in here to the active account. The device remembers
    /// it until the service has done so. False without an answer.
    platform::Task<bool> TransferGuest();

    // --- Signing in with other credentials than the device key.
    platform::Task<AccountResult> LoginToUserAccount(std::string email, std::string password);
    platform::Task<AccountResult> AttachEmail(std::string email, std::string password);
    /// Also signs in to that account, unless another player has signed in here. A guest with a game to keep is only
    /// signed in if this device has requested the link: a stranger may have sent it.
    platform::Task<AccountResult> ChangePasswordWithToken(std::string token, std::string hash, std::string password,
                                                          bool hasGameToKeep = false);
    platform::Task<AccountResult> LoginWithFacebook(std::string authToken, std::int64_t fbid, bool isLimited);
    platform::Task<AccountResult> ConnectWithApple(std::string authToken, std::string email);
    platform::Task<AccountResult> ConnectWithGoogle(std::string authToken, std::string authCode, std::string email);

    platform::Task<AccountResult> SendEmailRecovery(std::string email);
    /// Requires the password, if there is one.
    platform::Task<AccountResult> DeleteUserAccount(std::string password = {});
    platform::Task<AccountResult> BindAdjustId(std::string adId);
    platform::Task<AccountResult> BindAdvertisingId(std::string adId);

    // --- For analytics: how players continue after the account screens.
    static void LogGuestAccountContinue();
    static void LogEmailAccountContinue(bool didSwitch);

    /// The next start begins with a new account.
    void DangerFlushLocalIdentity() { IdentityFile::Delete(); }

private:
    platform::Task<AccountResult> Post(std::string action, json::object body);
    /// Posts an action, and makes the account in its answer the active one.
    platform::Task<AccountResult> SignIn(std::string action, json::object body);
    platform::Task<AccountResult> SwitchToAccount(AccountResult found);
    platform::Task<AccountResult> CreateUserAccount(std::int64_t appId);
    platform::Task<AccountResult> LoginWithDevice(std::int64_t appId, std::string key);
    platform::Task<AccountResult> RecoverUserAccount(std::int64_t appId);
    /// Activates the first of these accounts that the service knows. Returns 0 or the error.
    platform::Task<int> ActivateFirstKnown(std::int64_t appId, std::vector<std::string> deviceKeys);
    platform::Task<IdentifyUserResult> StartNewAccount(std::int64_t gameId);
    platform::Task<IdentifyUserResult> IdentifyActive(std::int64_t gameId);
    platform::Task<AccountResult> RefreshAccount(std::int64_t appId);
    ServiceCaller MakeCaller(const std::optional<UserAccount>& user, const std::optional<GameAccount>& player) const;
    FileResult UpdateActiveGameAccount(LocalUserAccountState next, const UserAccount& user, const GameAccount& player);
    json::object SignedMembers(json::object members, bool includesAppId = true) const;

    LocalUserAccountState localAccountState;
    std::optional<UserAccount> activeAccount;
    std::optional<GameAccount> activeGameAccount;
    std::string experimentState, appVersion;
};

} // namespace client
