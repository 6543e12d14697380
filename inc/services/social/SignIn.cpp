#include "services/social/SignIn.h"

#include "analytics/Stats.h"
#include "app/Environment.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SignInProviders.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/SocialManager.h"

namespace client {

using platform::OutsideIdentity;
using platform::Task;

namespace {

const platform::Log logger("client.SignIn");

std::int64_t NetworkId(const OutsideIdentity& who) { return ParseNumber<std::int64_t>(who.userId).value_or(0); }

struct Way {
    const char* nameForStats;
    UserAccountCredentialType credential;
    Task<platform::DeviceAnswer<OutsideIdentity>> (*ask)(platform::SignInProviders&);
    Task<AccountResult> (*connect)(UserAccountManager&, const OutsideIdentity&);
};

const Way& WayOf(SignInProvider provider) {
    static const Way ways[] = {
        {"facebook", UserAccountCredentialType::FacebookCredentials,
         [](auto& device) { return device.LogInToSocialNetwork(Environment::FacebookTokenPermissions()); },
         [](auto& accounts, const auto& who) { return accounts.LoginWithFacebook(who.token, NetworkId(who), false); }},
        {"apple", UserAccountCredentialType::AppleCredentials, [](auto& device) { return device.LogInFirstKind(); },
         [](auto& accounts, const auto& who) { return accounts.ConnectWithApple(who.token, who.email); }},
        {"google", UserAccountCredentialType::GoogleCredentials, [](auto& device) { return device.LogInSecondKind(); },
         [](auto& accounts, const auto& who) {
             return accounts.ConnectWithGoogle(who.token, who.serverCode, who.email);
         }}};
    return ways[int(provider)];
}

} // namespace

bool IsSignedInWith(SignInProvider provider) {
    const auto& accounts = ServiceLocator::UserAccountManager;
    return accounts && accounts->ActiveAccount() &&
           accounts->ActiveAccount()->GetFirstCredential(WayOf(provider).credential);
}

Task<SignInResult> SignInWith(SignInProvider provider) {
    const std::shared_ptr<UserAccountManager> accounts = ServiceLocator::UserAccountManager;
    if (!accounts) {
        logger.Error("Login requested, but no account manager was provided");
        co_return SignInResult();
    }
    const Way& way = WayOf(provider);
    SignInResult result;
    const auto who = co_await way.ask(platform::Devices::Get().signIn);
    result.DidCancel = !who && who.error().code == platform::SignInProviders::cancelled;
    if (who) {
        const AccountResult connected = co_await way.connect(*accounts, *who);
        result.Successful = connected.Successful;
        result.DidSwitchAccounts = connected.DidSwitchAccounts;
        result.IsNewAccount = connected.IsNewAccount;
        if (!connected.Successful) result.ErrorCode = connected.ErrorCode;
    }
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    if (result.Successful && !result.DidSwitchAccounts && social) {
        if (provider == SignInProvider::Google && !who->name.empty())
            co_await social->UpdatePrivateProfile(who->name, who->pictureUrl);
        if (provider == SignInProvider::Facebook) co_await social->ConnectNetwork(who->token, NetworkId(*who), true);
    }
    Stats::Count(result.Successful ? StatsAction::auth_login_succeeded : StatsAction::auth_login_failed,
                 {{StatsProp::auth_provider, way.nameForStats},
                  {StatsProp::error, result.ErrorCode},
                  {StatsProp::cancelled, result.DidCancel},
                  {StatsProp::switched_accounts, result.DidSwitchAccounts}});
    co_return result;
}

} // namespace client
