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

std::int64_t NetworkId(const ExternalIdentity& who) { return ParseNumber<std::int64_t>(who.userId).value_or(0); }

/// Reuses an earlier log-in until the game restarts.
Task<platform::DeviceAnswer<ExternalIdentity>> AskSocialNetwork() {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (social && social->NetworkIdentity) co_return *social->NetworkIdentity;
    const auto who =
        co_await platform::Devices::Get().signIn.LogInToSocialNetwork(Environment::FacebookTokenPermissions());
    if (who && social) social->NetworkIdentity = std::make_shared<ExternalIdentity>(*who);
    co_return who;
}

struct ProviderMethods {
    const char* nameForStats;
    UserAccountCredentialType credential;
    Task<platform::DeviceAnswer<ExternalIdentity>> (*ask)(platform::SignInProviders&);
    Task<AccountResult> (*connect)(UserAccountManager&, const ExternalIdentity&);
};

const ProviderMethods& MethodsOf(SignInProvider provider) {
    static const ProviderMethods all[] = {
        {"facebook", UserAccountCredentialType::FacebookCredentials, [](auto&) { return AskSocialNetwork(); },
         [](auto& accounts, const auto& who) { return accounts.LoginWithFacebook(who.token, NetworkId(who), false); }},
        {"apple", UserAccountCredentialType::AppleCredentials, [](auto& device) { return device.LogInFirstKind(); },
         [](auto& accounts, const auto& who) { return accounts.ConnectWithApple(who.token, who.email); }},
        {"google", UserAccountCredentialType::GoogleCredentials, [](auto& device) { return device.LogInSecondKind(); },
         [](auto& accounts, const auto& who) {
             return accounts.ConnectWithGoogle(who.token, who.serverCode, who.email);
         }},
        {"facebook", UserAccountCredentialType::FacebookCredentials,
         [](auto& device) {
             return device.LogInToSocialNetworkLimited(Environment::FacebookTokenPermissions(), NewGuid());
         },
         [](auto& accounts, const auto& who) { return accounts.LoginWithFacebook(who.token, NetworkId(who), true); }}};
    return all[int(provider)];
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
    static bool hasConfigured = false; // once for the process
    if (!std::exchange(hasConfigured, true)) device.ConfigureSecondKind(environment.Setting("AndroidGoogleClientId"));
}

Task<bool> ConnectToSocialNetwork() {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    const auto who = co_await AskSocialNetwork();
    if (!social || !who) co_return false;
    co_return co_await social->ConnectNetwork(who->token, NetworkId(*who), true) == ServiceError::OK;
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
    const auto who = co_await methods.ask(platform::Devices::Get().signIn);
    result.DidCancel = !who && who.error().code == platform::SignInProviders::cancelled;
    if (who) {
        const AccountResult connected = co_await methods.connect(*accounts, *who);
        result.Successful = connected.Successful;
        result.DidSwitchAccounts = connected.DidSwitchAccounts;
        result.IsNewAccount = connected.IsNewAccount;
        if (!connected.Successful) result.ErrorCode = connected.ErrorCode;
    }
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (result.Successful && !result.DidSwitchAccounts && social) {
        if (provider == SignInProvider::Google && !who->name.empty())
            co_await social->UpdatePrivateProfile(who->name, who->pictureUrl);
        if (provider == SignInProvider::Facebook) co_await ConnectToSocialNetwork();
        if (provider == SignInProvider::FacebookLimited)
            co_await social->ConnectNetworkLimited({{"AuthToken", who->token},
                                                    {"FacebookUserId", NetworkId(*who)},
                                                    {"FullName", who->name},
                                                    {"LastName", who->lastName},
                                                    {"FirstName", who->firstName},
                                                    {"ImageUrl", who->pictureUrl},
                                                    {"Email", who->email}});
    }
    Stats::Count(result.Successful ? StatsAction::auth_login_succeeded : StatsAction::auth_login_failed,
                 {{StatsProp::auth_provider, methods.nameForStats},
                  {StatsProp::error, result.ErrorCode},
                  {StatsProp::cancelled, result.DidCancel},
                  {StatsProp::switched_accounts, result.DidSwitchAccounts}});
    co_return result;
}

} // namespace client
