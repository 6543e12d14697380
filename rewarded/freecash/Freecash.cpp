#include "rewarded/freecash/Freecash.h"

#include "analytics/Stats.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/RemoteConfigurationManager.h"
#include "state/Tuning.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/Loc.h"

namespace client {

using game::CreateSetFlagCommand;
using platform::Task;

namespace {

// --- The player's flags
constexpr const char* StatusFlag = "freecash_status";
constexpr int StatusDue = 1, StatusPaid = 2;
/// Flag that is set to 1 when the player opens the sign-up page from the shop, and never reset.
constexpr const char* FromShopFlag = "freecash_fromshop";

std::string GetRemoteSetting(std::string_view key, std::string_view defaultValue = {}) {
    const auto& configuration = ServiceLocator::RemoteConfiguration;
    return configuration ? configuration->GetString(key, defaultValue) : std::string(defaultValue);
}

/// Returns the link to the partner's sign-up page. It contains ids with which the partner reports that the player has
/// signed up.
std::string SignUpLink(const std::string& source) {
    const Environment& environment = *Environment::Current;
    const std::string trackingId = fmt::format("{}:{}", GameConstants::AppId, GameState::Player->record.id());
    std::string link = GetRemoteSetting("freecash_link", environment.Setting("FreecashLink"));
    for (const auto& [key, value] : std::initializer_list<std::pair<const char*, std::string>>{
             {"utm_campaign", GetRemoteSetting("freecash_campaign_android")},
             {"click_id", trackingId},
             {"sub1", GetRemoteSetting("freecash_sub1_android")},
             {"sub2", source},
             {"sub3", game::FeatureHooks::IsInstallIncentivized() ? "incent" : "nonincent"},
             {"account_id", trackingId},
             {"gaid", environment.AdvertisingId()},
             {"asid", environment.AndroidAppSetId}})
        link += fmt::format("&{}={}", key, value);
    return link;
}

Task<void> GrantFreecashReward() {
    const game::LivePlayer& player = *GameState::Player;
    const auto& tuning = game::Tuning(player);
    const game::Grant reward = game::GetFlag(player, FromShopFlag, -1) == 1 ? tuning.freecash_sign_up_shop_reward()
                                                                            : tuning.freecash_sign_up_dialog_reward();
    co_await EnqueueTogether({CreateSetFlagCommand(StatusFlag, StatusPaid), game::CreateFreecashGrantCommand(reward)});
    co_await SingleRewardCelebrationDialog::Display(reward, Loc::alize(game::General, "freecash_reward_message"), true);
}

} // namespace

Task<void> FreecashSignUpFlow(std::string source) {
    co_await Enqueue(CreateSetFlagCommand(StatusFlag, StatusDue));
    if (source == "shop") co_await Enqueue(CreateSetFlagCommand(FromShopFlag, 1));
    co_await WhenSaved(); // saves first, since the system may close the game while the browser is open
    const std::string link = SignUpLink(source);
    logger.Info("Sign-up begun from {}", source); // does not log the link, since it contains ids of the device
    Stats::Count(StatsAction::freecash_sign_up, {{StatsProp::source, source}});
    platform::Devices::Get().systemServices.OpenUrl(link);
    co_await platform::Wait(std::chrono::seconds(2));
    co_await FreecashCheck();
}

Task<bool> FreecashCheck() {
    if (!GameState::Player || game::GetFlag(*GameState::Player, StatusFlag, -1) != StatusDue) co_return false;
    co_await GrantFreecashReward();
    co_return true;
}

} // namespace client

namespace game {

PlayerCommand CreateFreecashGrantCommand(Grant grant) {
    FreecashGrantCommand payload;
    *payload.mutable_grant() = std::move(grant);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const FreecashGrantCommand& command, CommandScope& scope) {
    GrantResult grantResult;
    ProcessGrant(scope.player, command.grant(), scope.now, scope.CreateContext(GrantContextType::Freecash),
                 grantResult);
    return OkResult();
}

void AddFreecashCommands(CommandTable& commands) { commands.Add<FreecashGrantCommand>(); }

} // namespace game
