#include "services/social/SignIn.h"

#include "analytics/Stats.h"
#include "app/Environment.h"
#include "app/ServiceLocator.h"
#include "app/util/Guid.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SignInProviders.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

using platform::ExternalIdentity;
using platform::Task;

namespace {

std::int64_t NetworkId(const ExternalIdentity& identity) {
    return ParseNumber<std::int64_t>(identity.userId).value_or(0);
}

/// Asks the player to log in to the social network. An earlier log-in is reused until the game restarts.
Task<platform::DeviceResult<ExternalIdentity>> AskSocialNetwork() {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (social && social->NetworkIdentity) co_return *social->NetworkIdentity;
    const auto identity =
        co_await platform::Devices::Get().signIn.LogInToSocialNetwork(Environment::FacebookTokenPermissions());
    if (identity && social) social->NetworkIdentity = std::make_shared<ExternalIdentity>(*identity);
    co_return identity;
}

struct ProviderMethods {
    const char* nameForStats;
    UserAccountCredentialType credential;
    Task<platform::DeviceResult<ExternalIdentity>> (*logIn)(platform::SignInProviders&);
    Task<AccountResult> (*connect)(UserAccountManager&, const ExternalIdentity&);
};

const ProviderMethods& MethodsOf(SignInProvider provider) {
    static const ProviderMethods methodsByProvider[] = {
        {"facebook", UserAccountCredentialType::FacebookCredentials, [](auto&) { return AskSocialNetwork(); },
         [](auto& accounts, const auto& identity) {
             return accounts.LoginWithFacebook(identity.token, NetworkId(identity), false);
         }},
        {"apple", UserAccountCredentialType::AppleCredentials, [](auto& device) { return device.LogInFirstKind(); },
         [](auto& accounts, const auto& identity) {
             return accounts.ConnectWithApple(identity.token, identity.email);
         }},
        {"google", UserAccountCredentialType::GoogleCredentials, [](auto& device) { return device.LogInSecondKind(); },
         [](auto& accounts, const auto& identity) {
             return accounts.ConnectWithGoogle(identity.token, identity.serverCode, identity.email);
         }},
        {"facebook", UserAccountCredentialType::FacebookCredentials,
         [](auto& device) {
             return device.LogInToSocialNetworkLimited(Environment::FacebookTokenPermissions(), NewGuid());
         },
         [](auto& accounts, const auto& identity) {
             return accounts.LoginWithFacebook(identity.token, NetworkId(identity), true);
         }}};
    return methodsByProvider[int(provider)];
}

} // namespace

bool IsSignedInWith(SignInProvider provider) {
    const auto& accounts = ServiceLocator::UserAccountManager;
    return accounts && accounts->ActiveAccount() &&
           accounts->ActiveAccount()->GetFirstCredential(MethodsOf(provider).credential);
}

Task<void> StartSignInProviders() {
    auto& device = platform::Devices::Get().signIn;
    const Environment& environment = *Environment::Current;
    if (GetExperimentVariant(ExperimentNames::SkipFacebookInit) <= 0) {
        const auto started = co_await device.StartSocialNetwork(environment.Setting("FacebookAppID"),
                                                                environment.Setting("FacebookClientToken"));
        if (!started || !*started) co_return logger.Error("Failed to Initialize the Facebook SDK");
        device.ReportActivation();
    }
    static bool hasConfigured = false; // configured only once, even if the game restarts within the process
    if (!std::exchange(hasConfigured, true)) device.ConfigureSecondKind(environment.Setting("AndroidGoogleClientId"));
}

Task<bool> ConnectToSocialNetwork() {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    const auto identity = co_await AskSocialNetwork();
    if (!social || !identity) co_return false;
    co_return co_await social->ConnectNetwork(identity->token, NetworkId(*identity), true) == ServiceError::OK;
}

Task<void> PromptInvite(std::string localizedText) {
    co_await platform::Devices::Get().signIn.InviteFriends(localizedText);
}

Task<SignInResult> SignInWith(SignInProvider provider) {
    const std::shared_ptr<UserAccountManager> accounts = ServiceLocator::UserAccountManager;
    if (!accounts) {
        logger.Error("Login requested, but no account manager was provided");
        co_return SignInResult();
    }
    const ProviderMethods& methods = MethodsOf(provider);
    SignInResult result;
    const auto identity = co_await methods.logIn(platform::Devices::Get().signIn);
    result.DidCancel = !identity && identity.error().code == platform::SignInProviders::cancelled;
    if (identity) {
        const AccountResult connected = co_await methods.connect(*accounts, *identity);
        result.Successful = connected.Successful;
        result.DidSwitchAccounts = connected.DidSwitchAccounts;
        result.IsNewAccount = connected.IsNewAccount;
        if (!connected.Successful) result.ErrorCode = connected.ErrorCode;
    }
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (result.Successful && !result.DidSwitchAccounts && social) {
        if (provider == SignInProvider::Google && !identity->name.empty())
            co_await social->UpdatePrivateProfile(identity->name, identity->pictureUrl);
        if (provider == SignInProvider::Facebook) co_await ConnectToSocialNetwork();
        if (provider == SignInProvider::FacebookLimited)
            co_await social->ConnectNetworkLimited({{"AuthToken", identity->token},
                                                    {"FacebookUserId", NetworkId(*identity)},
                                                    {"FullName", identity->name},
                                                    {"LastName", identity->lastName},
                                                    {"FirstName", identity->firstName},
                                                    {"ImageUrl", identity->pictureUrl},
                                                    {"Email", identity->email}});
    }
    Stats::Count(result.Successful ? StatsAction::auth_login_succeeded : StatsAction::auth_login_failed,
                 {{StatsProp::auth_provider, methods.nameForStats},
                  {StatsProp::error, result.ErrorCode},
                  {StatsProp::cancelled, result.DidCancel},
                  {StatsProp::switched_accounts, result.DidSwitchAccounts}});
    co_return result;
}

} // namespace client
