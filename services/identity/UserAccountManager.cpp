#include "services/identity/UserAccountManager.h"

#include "analytics/Stats.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/util/Guid.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

#include <boost/algorithm/string/predicate.hpp>

namespace client {

using platform::Task;

namespace {

/// Name of a preference: the last email address for which this device has requested a password reset link.
constexpr auto recoveryAddressKey = "PasswordRecoveryAddress";

json::object DeviceMembers() {
    return {{"deviceId", Environment::DeviceId()},
            {"platform", "Android"},
            {"deviceModel", platform::Devices::Get().host.Facts().model}};
}

json::object Merge(json::object base, json::object changes) {
    for (auto& [name, value] : changes) base[name] = std::move(value);
    return base;
}

json::object MakeCredential(UserAccountCredentialType type, const std::string& key, const std::string& value = {}) {
    json::object credential{{"credentialType", int(type)}, {"credentialKey", key}};
    if (type == UserAccountCredentialType::EmailCredentials) credential["credentialValue"] = value;
    return credential;
}

bool IsTokenRefused(int error) {
    return error == ServiceError::InvalidUserSessionToken || error == ServiceError::ExpiredUserSessionToken;
}

/// Whether the account can no longer be used: the service has lost the account, this device has lost the key for it, or
/// no account is active.
bool IsAccountLost(const IdentifyUserResult& found) {
    return found.ErrorCode == UserAccountErrorCodes::AccountNotFound ||
           found.ErrorCode == UserAccountErrorCodes::AccountRecoveryFailed ||
           found.ErrorCode == ServiceError::UnknownUserAccountId ||
           found.ResultCode == IdentifyUserResultCode::HasUserAccountButNoneActive;
}

} // namespace

void UserAccountManager::Init(std::string experiments, std::string version) {
    experimentState = std::move(experiments);
    appVersion = std::move(version);
}

ServiceCaller UserAccountManager::MakeCaller(const std::optional<UserAccount>& user,
                                             const std::optional<GameAccount>& player) const {
    return {.AppId = GameConstants::AppId,
            .GameSessionToken = player ? player->SessionToken : "",
            .UserSessionToken = user ? user->SessionToken : "",
            .AppVersion = appVersion,
            .DeviceId = Environment::DeviceId(),
            .DeviceLanguage = Environment::DeviceLanguageApproximate()};
}

Task<AccountResult> UserAccountManager::Post(std::string action, json::object body) {
    const ServiceResponse response =
        co_await PostAction("/Identity", {{"Action", std::move(action)}}, std::move(body), false);
    AccountResult result{.Successful = response.Successful,
                         .ErrorCode = response.ErrorCode,
                         .IsNewAccount = SafeGetBool(response.Members, "NewAccount"),
                         .PlayerOverrides = SafeGetString(response.Members, "overrides")};
    if (const json::object* account = SafeGetDict(response.Members, "Account")) {
        result.UpdatedUserAccount = UserAccount::Parse(*account);
        if (const auto* player = result.UpdatedUserAccount->GetMostRecentAccountForGameId(GameConstants::AppId))
            result.NewGameAccount = *player;
    }
    co_return result;
}

FileResult UserAccountManager::UpdateActiveGameAccount(LocalUserAccountState newState, const UserAccount& user,
                                                       const GameAccount& player) {
    if (user.SessionToken.empty()) {
        logger.Error("Tried to update using an invalid session token");
        return {};
    }
    newState.Store(user);
    newState.SetActiveGameAccount(player.AppId, player.GameAccountId);
    newState.ActiveUserAccount = user.UserAccountId;
    newState.AddDeviceKey(user.DeviceKey());
    if (auto saved = IdentityFile::Save(newState); !saved) return saved;
    localAccountState = std::move(newState);
    activeAccount = user;
    activeGameAccount = player;
    return {};
}

// --- Signing in at start-up

Task<AccountResult> UserAccountManager::CreateUserAccount(std::int64_t appId) {
    json::array credentials{MakeCredential(UserAccountCredentialType::DeviceCredentials, NewGuid())};
    return SignIn("CreateAccount", Merge(DeviceMembers(), {{"appVersion", appVersion},
                                                           {"experimentState", experimentState},
                                                           {"credentials", std::move(credentials)},
                                                           {"appId", appId}}));
}

Task<AccountResult> UserAccountManager::LoginWithDevice(std::int64_t appId, std::string key) {
    AccountResult result = co_await Post(
        "Login",
        Merge(DeviceMembers(),
              {{"credentials", MakeCredential(UserAccountCredentialType::DeviceCredentials, key)}, {"appId", appId}}));
    if (result.Successful && !result.UpdatedUserAccount) {
        result.Successful = false;
        result.ErrorCode = ServiceError::ResponseParseError;
    }
    co_return result;
}

Task<AccountResult> UserAccountManager::RecoverUserAccount(std::int64_t appId) {
    const std::string key = activeAccount->DeviceKey();
    if (key.empty()) {
        logger.Error("No suitable credentials found to reconnect to user account");
        co_return AccountResult{.ErrorCode = UserAccountErrorCodes::AccountRecoveryFailed};
    }
    AccountResult result = co_await LoginWithDevice(appId, key);
    if (result.Successful) activeAccount = result.UpdatedUserAccount;
    co_return result;
}

Task<int> UserAccountManager::ActivateFirstKnown(std::int64_t appId, std::vector<std::string> deviceKeys) {
    std::vector<Task<AccountResult>> logins;
    for (const std::string& key : deviceKeys) logins.push_back(LoginWithDevice(appId, key));
    int error = UserAccountErrorCodes::AccountNotFound;
    for (const Task<AccountResult>& answer : logins) {
        const AccountResult login = co_await answer;
        if (login.Successful && error) activeAccount = login.UpdatedUserAccount;
        if (login.Successful) error = ServiceError::OK;
        const bool isGone = login.ErrorCode == UserAccountErrorCodes::AccountNotFound ||
                            login.ErrorCode == UserAccountErrorCodes::AccountDeleted;
        if (error && !isGone) error = login.ErrorCode;
    }
    co_return error;
}

Task<AccountResult> UserAccountManager::RefreshAccount(std::int64_t appId) {
    return Post("RefreshAccount", {{"sessionToken", TextOrNull(activeAccount->SessionToken)},
                                   {"appId", appId},
                                   {"experimentState", experimentState}});
}

Task<IdentifyUserResult> UserAccountManager::Identify(std::int64_t gameId, bool autoCreateAnonAccount) {
    localAccountState = IdentityFile::Load().value_or(LocalUserAccountState());
    if (localAccountState.KnownUserAccounts.empty() && localAccountState.DeviceKeys.empty()) {
        co_return autoCreateAnonAccount ? co_await StartNewAccount(gameId) : IdentifyUserResult();
    }
    const UserAccount* storedAccount = localAccountState.FindActive();
    activeAccount = storedAccount ? std::optional(*storedAccount) : std::nullopt;
    const std::string activeKey = storedAccount ? storedAccount->DeviceKey() : "";
    localAccountState.AddDeviceKey(activeKey); // older versions of the game did not add it

    // If the service does not know an account, the game replaces the account with a new one. Tries the replaced
    // accounts first, since the service may know them again.
    const std::vector<std::string> deviceKeys = localAccountState.DeviceKeys;
    std::vector<std::string> formerKeys(deviceKeys.begin(), std::ranges::find(deviceKeys, activeKey));
    const bool isFormerAccountRestored =
        !formerKeys.empty() && !co_await ActivateFirstKnown(gameId, std::move(formerKeys));
    if (isFormerAccountRestored && OnAccountReplaced) OnAccountReplaced();
    const IdentifyUserResult found = co_await IdentifyActive(gameId);
    if (!IsAccountLost(found) || !autoCreateAnonAccount) co_return found;

    logger.Error("The service no longer knows this account ({})", found.ErrorCode);
    // Tries all accounts of this device, even the current one, since the service's response may have been wrong.
    const int error = co_await ActivateFirstKnown(gameId, deviceKeys);
    if (error && error != UserAccountErrorCodes::AccountNotFound)
        co_return IdentifyUserResult{.ResultCode = IdentifyUserResultCode::ErrorOccurred, .ErrorCode = error};
    if (OnAccountReplaced) OnAccountReplaced();
    if (!error) co_return co_await IdentifyActive(gameId);
    activeAccount.reset();
    co_return co_await StartNewAccount(gameId);
}

Task<IdentifyUserResult> UserAccountManager::StartNewAccount(std::int64_t gameId) {
    const AccountResult created = co_await CreateUserAccount(gameId);
    const bool isComplete = created.Successful && activeGameAccount;
    const int error = created.ErrorCode ? created.ErrorCode : int(ServiceError::UnknownErrorCode);
    co_return IdentifyUserResult{.ErrorCode = isComplete || !created.FileError.empty() ? int(ServiceError::OK) : error,
                                 .FileError = created.FileError};
}

Task<IdentifyUserResult> UserAccountManager::IdentifyActive(std::int64_t gameId) {
    using enum IdentifyUserResultCode;
    const auto makeFailure = [](IdentifyUserResultCode code, int error) {
        return IdentifyUserResult{.ResultCode = code, .ErrorCode = error ? error : ServiceError::UnknownErrorCode};
    };
    if (!activeAccount) co_return IdentifyUserResult{.ResultCode = HasUserAccountButNoneActive};
    bool didRecover = false;
    if (activeAccount->SessionToken.empty() || activeAccount->TokenExpired()) {
        logger.Error("A session token for active account {} was not found or was expired, attempting to recover",
                     activeAccount->UserAccountId);
        const AccountResult recovered = co_await RecoverUserAccount(gameId);
        if (!recovered.Successful) co_return makeFailure(ErrorOccurred, recovered.ErrorCode);
        didRecover = true;
    }
    AccountResult refreshed = co_await RefreshAccount(gameId);
    // The service may revoke a session token before it expires, for example after a change of the password.
    if (!refreshed.Successful && IsTokenRefused(refreshed.ErrorCode) && !didRecover) {
        const AccountResult recovered = co_await RecoverUserAccount(gameId);
        if (!recovered.Successful) co_return makeFailure(ErrorOccurred, recovered.ErrorCode);
        refreshed = co_await RefreshAccount(gameId);
    }
    if (!refreshed.Successful) co_return makeFailure(NewInstall, refreshed.ErrorCode);
    if (refreshed.UpdatedUserAccount && !refreshed.NewGameAccount) { // the account has no player in this app yet
        refreshed = co_await Post("CreateGameAccount",
                                  Merge(DeviceMembers(), {{"sessionToken", TextOrNull(activeAccount->SessionToken)},
                                                          {"appVersion", appVersion},
                                                          {"appId", gameId},
                                                          {"experimentState", experimentState}}));
        if (!refreshed.Successful) co_return makeFailure(NewInstall, refreshed.ErrorCode);
    }
    if (!refreshed.UpdatedUserAccount || !refreshed.NewGameAccount)
        co_return makeFailure(NewInstall, ServiceError::ResponseParseError);

    const UserAccount& user = *refreshed.UpdatedUserAccount;
    for (const GameAccount& player : user.GameAccounts)
        if (!localAccountState.ActiveGameAccount(player.AppId))
            localAccountState.SetActiveGameAccount(player.AppId, player.GameAccountId);
    const GameAccount* lastPlayer = user.FindAccount(localAccountState.ActiveGameAccount(gameId));
    const auto saved =
        UpdateActiveGameAccount(localAccountState, user, lastPlayer ? *lastPlayer : *refreshed.NewGameAccount);
    co_return IdentifyUserResult{.ResultCode = ActiveAccount,
                                 .PlayerOverrides = refreshed.PlayerOverrides,
                                 .FileError = saved ? "" : saved.error()};
}

// --- Account actions of the player

Task<AccountResult> UserAccountManager::SignIn(std::string action, json::object body) {
    co_return co_await SwitchToAccount(co_await Post(std::move(action), std::move(body)));
}

Task<AccountResult> UserAccountManager::SwitchToAccount(AccountResult result) {
    if (!result.Successful || !result.UpdatedUserAccount) co_return result;
    if (!result.NewGameAccount) {
        logger.Error("The account has no player for this game");
        result.Successful = false;
        result.ErrorCode = ServiceError::ResponseParseError;
        co_return result;
    }
    const bool isOtherAccount =
        !activeAccount || activeAccount->UserAccountId != result.UpdatedUserAccount->UserAccountId;
    const bool isGuest = activeAccount && !activeAccount->HasActiveNonDeviceCredential();
    GuestTransfer guestTransfer{[] { return FileResult(); }};
    if (isOtherAccount && isGuest && PrepareGuestTransfer)
        guestTransfer = co_await PrepareGuestTransfer(MakeCaller(result.UpdatedUserAccount, result.NewGameAccount),
                                                      result.NewGameAccount->GameAccountId);
    if (!guestTransfer.moveSave) {
        result.Successful = false;
        result.ErrorCode = UserAccountErrorCodes::GuestSaveNotMoved;
        co_return result;
    }
    LocalUserAccountState newState = localAccountState;
    if (activeAccount && isOtherAccount) newState.RemoveAllButGuest();
    if (isOtherAccount && isGuest)
        newState.GuestTransferTarget = guestTransfer.movesFriends ? result.UpdatedUserAccount->UserAccountId : -1;
    // A new password can change the account's device key. In the list of keys, the new key then takes the place of the
    // old one.
    if (const std::string formerKey = activeAccount ? activeAccount->DeviceKey() : "";
        !isOtherAccount && formerKey != result.UpdatedUserAccount->DeviceKey()) {
        std::ranges::replace(newState.DeviceKeys, formerKey, result.UpdatedUserAccount->DeviceKey());
        // Keeps the old key too: if the service restores its data from a backup, the old key is valid again.
        newState.AddDeviceKey(formerKey);
    }
    const auto previousState = std::tuple(localAccountState, activeAccount, activeGameAccount);
    FileResult saved = UpdateActiveGameAccount(std::move(newState), *result.UpdatedUserAccount, *result.NewGameAccount);
    if (saved) {
        saved = guestTransfer.moveSave();
        // If the saved game could not be moved, for example because the disk is full, restores the previous account.
        if (!saved) {
            std::tie(localAccountState, activeAccount, activeGameAccount) = previousState;
            (void)IdentityFile::Save(localAccountState);
        }
    }
    if (!saved) {
        result.Successful = false;
        result.FileError = saved.error();
    }
    result.DidSwitchAccounts = saved && isOtherAccount;
    co_return result;
}

Task<bool> UserAccountManager::TransferGuest() {
    const auto guestState = localAccountState.WithGuestActive();
    if (!guestState || localAccountState.GuestTransferTarget != activeAccount->UserAccountId) co_return true;
    const AccountResult guest = co_await LoginWithDevice(GameConstants::AppId, guestState->FindActive()->DeviceKey());
    int error = guest.ErrorCode;
    if (guest.Successful)
        error = (co_await CallService(Services::Links, MakeCaller(guest.UpdatedUserAccount, guest.NewGameAccount),
                                      "Link", "Give", {{"Receiver", activeGameAccount->SessionToken}}))
                    .ErrorCode;
    if (error) {
        logger.Error("The guest's friends and matches are not transferred to the account yet ({})", error);
        co_return error != ServiceError::RequestTimedOutErrorCode;
    }
    localAccountState.GuestTransferTarget = -1;
    (void)IdentityFile::Save(localAccountState); // if saving fails, the request is sent again later, which is harmless
    co_return true;
}

FileResult UserAccountManager::SwitchToGuest() {
    const auto guestState = localAccountState.WithGuestActive();
    return guestState ? IdentityFile::Save(*guestState) : std::unexpected("this device has no guest account");
}

json::object UserAccountManager::SignedMembers(json::object members, bool includesAppId) const {
    const ServiceCaller caller = Caller();
    json::object body{{"DeviceId", caller.DeviceId},
                      {"Platform", "Android"},
                      {"DeviceModel", platform::Devices::Get().host.Facts().model},
                      {"AppVersion", appVersion}};
    if (includesAppId) body["AppId"] = caller.AppId;
    body = Merge(std::move(body), std::move(members));
    body["GameSessionToken"] = TextOrNull(caller.GameSessionToken);
    body["UserSessionToken"] = TextOrNull(caller.UserSessionToken);
    return body;
}

Task<AccountResult> UserAccountManager::LoginToUserAccount(std::string email, std::string password) {
    json::object body = DeviceMembers();
    if (activeAccount) body["sessionToken"] = activeAccount->SessionToken;
    body["credentials"] = MakeCredential(UserAccountCredentialType::EmailCredentials, email, password);
    body["appId"] = GameConstants::AppId;
    return SignIn("Login", std::move(body));
}

Task<AccountResult> UserAccountManager::AttachEmail(std::string email, std::string password) {
    if (password.empty()) password = NewGuid();
    return SignIn(
        "AttachCredentials",
        Merge(DeviceMembers(),
              {{"appId", GameConstants::AppId},
               {"sessionToken", activeAccount ? TextOrNull(activeAccount->SessionToken) : json::value()},
               {"credentials", MakeCredential(UserAccountCredentialType::EmailCredentials, email, password)}}));
}

Task<AccountResult> UserAccountManager::ChangePasswordWithToken(std::string token, std::string hash,
                                                                std::string password, bool hasGameToKeep) {
    json::object body = DeviceMembers();
    if (activeAccount) body["sessionToken"] = activeAccount->SessionToken;
    AccountResult changed = co_await Post(
        "ChangePasswordWithToken",
        Merge(std::move(body),
              {{"token", token}, {"hash", hash}, {"password", password}, {"appId", GameConstants::AppId}}));
    const std::string requested = platform::Devices::Get().store.preferences.GetString(recoveryAddressKey);
    const bool isRequestedHere = changed.UpdatedUserAccount && !requested.empty() &&
                                 boost::iequals(changed.UpdatedUserAccount->Email(), requested);
    const bool isSignedIn = activeAccount && activeAccount->HasActiveNonDeviceCredential();
    const bool belongsToOtherPlayer = activeAccount && (isSignedIn || (hasGameToKeep && !isRequestedHere)) &&
                                      changed.UpdatedUserAccount &&
                                      changed.UpdatedUserAccount->UserAccountId != activeAccount->UserAccountId;
    co_return belongsToOtherPlayer ? std::move(changed) : co_await SwitchToAccount(std::move(changed));
}

Task<AccountResult> UserAccountManager::LoginWithFacebook(std::string authToken, std::int64_t fbid, bool isLimited) {
    return SignIn(isLimited ? "FacebookConnectLimited" : "FacebookConnect",
                  SignedMembers({{"AuthToken", authToken}, {"FacebookUserId", fbid}}));
}

Task<AccountResult> UserAccountManager::ConnectWithApple(std::string authToken, std::string email) {
    return SignIn("AppleConnect", SignedMembers({{"AuthToken", authToken}, {"Email", email}}));
}

Task<AccountResult> UserAccountManager::ConnectWithGoogle(std::string authToken, std::string authCode,
                                                          std::string email) {
    return SignIn("GoogleConnect", SignedMembers({{"AuthToken", authToken}, {"AuthCode", authCode}, {"Email", email}}));
}

Task<AccountResult> UserAccountManager::SendEmailRecovery(std::string email) {
    platform::Preferences& preferences = platform::Devices::Get().store.preferences;
    preferences.SetString(recoveryAddressKey, email);
    preferences.Save();
    return Post("ResetPassword",
                Merge(DeviceMembers(), {{"appId", GameConstants::AppId}, {"email", email}, {"deepLink", true}}));
}

Task<AccountResult> UserAccountManager::DeleteUserAccount(std::string password) {
    return Post("DeleteAccount", SignedMembers({{"Password", password}}));
}

Task<AccountResult> UserAccountManager::BindAdjustId(std::string adId) {
    return Post("BindAdId", SignedMembers({{"AdId", adId}}, false));
}

Task<AccountResult> UserAccountManager::BindAdvertisingId(std::string adId) {
    return Post("BindAdvertisingId", SignedMembers({{"AdvertisingId", adId}}, false));
}

void UserAccountManager::LogGuestAccountContinue() {
    Stats::Count(StatsAction::auth_login_succeeded, {{StatsProp::auth_provider, "guest"}});
}

void UserAccountManager::LogEmailAccountContinue(bool didSwitch) {
    Stats::Count(StatsAction::auth_login_succeeded,
                 {{StatsProp::auth_provider, "guest"}, {StatsProp::switched_accounts, didSwitch}});
}

} // namespace client
