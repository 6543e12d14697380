#pragma once

#include "app/net/ServiceClient.h"
#include "platform/core/Object.h"
#include "platform/core/Task.h"
#include "services/identity/UserAccount.h"

namespace client {

/// What the identity service refuses with, beside what all services do.
namespace UserAccountErrorCodes {
constexpr int DuplicateEmailError = int(game::Refusal::EmailTaken), UnknownEmail = int(game::Refusal::UnknownEmail),
              AccountNotFound = int(game::Refusal::AccountNotFound),
              AccountRecoveryFailed = int(game::Refusal::NoWayBack),
              AccountDeleted = int(game::Refusal::AccountDeleted),
              PasswordChanged = int(game::Refusal::PasswordChanged), LinkIsOver = int(game::Refusal::LinkIsOver),
              GuestStays = int(game::Refusal::GuestStays);
}

/// What came of an account's action. Members that it does not answer stay empty.
struct AccountResult {
    bool Successful = false;
    int ErrorCode = ServiceError::UnknownErrorCode;
    std::optional<UserAccount> UpdatedUserAccount;
    std::optional<GameAccount> NewGameAccount;
    bool DidSwitchAccounts = false; ///< the game has to restart, to load the other player
    bool IsNewAccount = false;
    std::string PlayerOverrides;
    std::string FileError; ///< the service agreed, but this device could not keep it

    /// Nobody knows whether it has happened.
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

/// Who plays. It finds that out when the game starts, and carries out what players do with their accounts.
class UserAccountManager : public platform::Object {
public:
    void Init(std::string experimentState, std::string appVersion);

    /// Signs in as the account of this device, or makes one. Where the service has lost it, the player gets another;
    /// and he returns to his own as soon as it is known again.
    platform::Task<IdentifyUserResult> Identify(std::int64_t gameId, bool autoCreateAnonAccount);
    /// Called before that is noted on the device.
    std::function<void()> BecomesAnother;

    const std::optional<UserAccount>& ActiveAccount() const { return activeAccount; }
    const std::optional<GameAccount>& ActiveGameAccount() const { return activeGameAccount; }
    /// Whether the device knows a guest who played here before somebody signed in.
    bool HasGuest() const { return localAccountState.OfGuest().has_value(); }
    /// The next start is his.
    FileResult ReturnToGuest();
    /// For the other services.
    ServiceCaller Caller() const { return CallerAs(activeAccount, activeGameAccount); }

    /// Asked before a guest becomes somebody else. What it returns is done as soon as this device knows who he is now:
    /// until then nothing has changed, whenever the program ends. Without it, or when it fails, he stays a guest.
    struct BringAlong {
        std::function<FileResult()> game;
        bool areFriendsToo = false; ///< also his team and his matches
    };
    std::function<platform::Task<BringAlong>(ServiceCaller next, std::int64_t playerId)> BringAlongGuest;

    /// Those who know the guest who signed in here, and play with him, find him in his account from now on. The device
    /// remembers it until the service has done so. False when nobody answers.
    platform::Task<bool> HandOverGuest();

    // --- Signing in with more than the device.
    platform::Task<AccountResult> LoginToUserAccount(std::string email, std::string password);
    platform::Task<AccountResult> AttachEmail(std::string email, std::string password);
    /// Whoever opens the link on a device where somebody else has signed in stays out of his way: only the password
    /// changes. So it is where a guest has a game to keep: a stranger may have sent him the link to his own account.
    platform::Task<AccountResult> ChangePasswordWithToken(std::string token, std::string hash, std::string password,
                                                          bool hasGameToKeep = false);
    platform::Task<AccountResult> LoginWithFacebook(std::string authToken, std::int64_t fbid, bool isLimited);
    platform::Task<AccountResult> ConnectWithApple(std::string authToken, std::string email);
    platform::Task<AccountResult> ConnectWithGoogle(std::string authToken, std::string authCode, std::string email);

    platform::Task<AccountResult> SendEmailRecovery(std::string email);
    /// Whoever has a password has to give it.
    platform::Task<AccountResult> DeleteUserAccount(std::string password = {});
    platform::Task<AccountResult> BindAdjustId(std::string adId);
    platform::Task<AccountResult> BindAdvertisingId(std::string adId);

    // --- For counting how players go on after the account screens.
    static void LogGuestAccountContinue();
    static void LogEmailAccountContinue(bool didSwitch);

    /// The next start begins with a new account.
    void DangerFlushLocalIdentity() { IdentityFile::Delete(); }

private:
    platform::Task<AccountResult> Post(std::string action, json::object body);
    /// What leads to an account makes that one the active one.
    platform::Task<AccountResult> SignIn(std::string action, json::object body);
    platform::Task<AccountResult> GoOnAs(AccountResult found);
    platform::Task<AccountResult> CreateUserAccount(std::int64_t appId);
    platform::Task<AccountResult> LoginWithDevice(std::int64_t appId, std::string key);
    platform::Task<AccountResult> RecoverUserAccount(std::int64_t appId);
    /// The first one that the service knows is the active account from then on. 0, else why there is none.
    platform::Task<int> ReturnToFirstOf(std::int64_t appId, std::vector<std::string> deviceKeys);
    platform::Task<IdentifyUserResult> BeginAccount(std::int64_t gameId);
    platform::Task<IdentifyUserResult> IdentifyActive(std::int64_t gameId);
    platform::Task<AccountResult> RefreshAccount(std::int64_t appId);
    ServiceCaller CallerAs(const std::optional<UserAccount>& user, const std::optional<GameAccount>& player) const;
    FileResult UpdateActiveGameAccount(LocalUserAccountState next, const UserAccount& user, const GameAccount& player);
    json::object SignedMembers(json::object members, bool namesApp = true) const;

    LocalUserAccountState localAccountState;
    std::optional<UserAccount> activeAccount;
    std::optional<GameAccount> activeGameAccount;
    std::string experimentState, appVersion;
};

} // namespace client
