#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/identity/UserAccount.h"

namespace client {

/// Error codes of the identity service, in addition to the general codes in ServiceError.
namespace UserAccountErrorCodes {
constexpr int DuplicateEmailError = int(game::Refusal::EmailTaken), UnknownEmail = int(game::Refusal::UnknownEmail),
              AccountNotFound = int(game::Refusal::AccountNotFound),
              AccountRecoveryFailed = int(game::Refusal::DeviceKeyLost),
              AccountDeleted = int(game::Refusal::AccountDeleted),
              PasswordChanged = int(game::Refusal::PasswordChanged),
              PasswordLinkExpired = int(game::Refusal::PasswordLinkExpired),
              GuestSaveNotMoved = int(game::Refusal::GuestSaveNotMoved);
}

/// The result of an account action. Members that are missing in the service's response stay empty.
struct AccountResult {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    std::optional<UserAccount> UpdatedUserAccount;
    std::optional<GameAccount> NewGameAccount;
    bool DidSwitchAccounts = false; ///< another player is active now, so the game has to restart
    bool IsNewAccount = false;
    std::string PlayerOverrides;
    std::string FileError; ///< set if the service has accepted the action, but the device could not store the result

    /// Whether no usable response arrived, such as after a timeout or without a connection. The service may still have
    /// performed the action.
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
    std::string PlayerOverrides; ///< JSON with diagnostic settings that apply only to this player
    std::string FileError;
};

/// Signs the player in at start-up, and performs all account actions.
class UserAccountManager : public platform::Object {
public:
    void Init(std::string experimentState, std::string appVersion);

    /// Signs in to the account stored on this device. With `autoCreateAnonAccount`, creates an account if there is
    /// none, or if the service does not know the stored one. Later starts first try the replaced account again, since
    /// the service may have lost it only temporarily.
    platform::Task<IdentifyUserResult> Identify(std::int64_t gameId, bool autoCreateAnonAccount);
    /// Called by Identify before it stores an account that may differ from the one of the last start.
    std::function<void()> OnAccountReplaced;

    const std::optional<UserAccount>& ActiveAccount() const { return activeAccount; }
    const std::optional<GameAccount>& ActiveGameAccount() const { return activeGameAccount; }
    /// Whether this device has the account of a guest who played here before another player signed in.
    bool HasGuest() const { return localAccountState.WithGuestActive().has_value(); }
    /// Makes the guest's account the active one. The change applies from the next start of the game.
    FileResult SwitchToGuest();
    /// Returns the credentials that identify the player in requests to the other services.
    ServiceCaller Caller() const { return MakeCaller(activeAccount, activeGameAccount); }

    /// The steps that move a guest's data when the guest signs in to another account. `moveSave` moves the save. If it
    /// is empty or fails, the sign-in fails too, and the player stays a guest.
    struct GuestTransfer {
        std::function<FileResult()> moveSave;
        bool movesFriends = false; ///< whether the guest's friends, team and matches are transferred too
    };
    std::function<platform::Task<GuestTransfer>(ServiceCaller newCaller, std::int64_t playerId)> PrepareGuestTransfer;

    /// Transfers the former guest's friends, team and matches to the account that is now signed in. Returns false if
    /// the service cannot be reached; the next start of the game then tries again.
    platform::Task<bool> TransferGuest();

    // --- Signing in with credentials other than the device key
    platform::Task<AccountResult> LoginToUserAccount(std::string email, std::string password);
    platform::Task<AccountResult> AttachEmail(std::string email, std::string password);
    /// Sets a new password with the token from a reset link, and signs in to that account. Does not sign in if another
    /// player is already signed in on this device. `hasGameToKeep` is true if a guest with progress plays here. In that
    /// case, signs in only if this device has requested the link, since another link may come from a stranger.
    platform::Task<AccountResult> ChangePasswordWithToken(std::string token, std::string hash, std::string password,
                                                          bool hasGameToKeep = false);
    platform::Task<AccountResult> LoginWithFacebook(std::string authToken, std::int64_t fbid, bool isLimited);
    platform::Task<AccountResult> ConnectWithApple(std::string authToken, std::string email);
    platform::Task<AccountResult> ConnectWithGoogle(std::string authToken, std::string authCode, std::string email);

    platform::Task<AccountResult> SendEmailRecovery(std::string email);
    /// Deletes the account. The password is required if the account has one.
    platform::Task<AccountResult> DeleteUserAccount(std::string password = {});
    platform::Task<AccountResult> BindAdjustId(std::string adId);
    platform::Task<AccountResult> BindAdvertisingId(std::string adId);

    // --- For analytics: report how a player has continued after the account screens
    static void LogGuestAccountContinue();
    static void LogEmailAccountContinue(bool didSwitch);

    /// Deletes the stored accounts of this device, so that the next start creates a new account.
    void DangerFlushLocalIdentity() { IdentityFile::Delete(); }

private:
    platform::Task<AccountResult> Post(std::string action, json::object body);
    /// Sends an action to the service, and makes the account in the response the active one.
    platform::Task<AccountResult> SignIn(std::string action, json::object body);
    platform::Task<AccountResult> SwitchToAccount(AccountResult result);
    platform::Task<AccountResult> CreateUserAccount(std::int64_t appId);
    platform::Task<AccountResult> LoginWithDevice(std::int64_t appId, std::string key);
    platform::Task<AccountResult> RecoverUserAccount(std::int64_t appId);
    /// Signs in with these device keys, and activates the account of the first key that the service knows. Returns 0 on
    /// success, otherwise an error code.
    platform::Task<int> ActivateFirstKnown(std::int64_t appId, std::vector<std::string> deviceKeys);
    platform::Task<IdentifyUserResult> StartNewAccount(std::int64_t gameId);
    platform::Task<IdentifyUserResult> IdentifyActive(std::int64_t gameId);
    platform::Task<AccountResult> RefreshAccount(std::int64_t appId);
    ServiceCaller MakeCaller(const std::optional<UserAccount>& user, const std::optional<GameAccount>& player) const;
    FileResult UpdateActiveGameAccount(LocalUserAccountState newState, const UserAccount& user,
                                       const GameAccount& player);
    json::object SignedMembers(json::object members, bool includesAppId = true) const;

    LocalUserAccountState localAccountState;
    std::optional<UserAccount> activeAccount;
    std::optional<GameAccount> activeGameAccount;
    std::string experimentState, appVersion;
};

} // namespace client
