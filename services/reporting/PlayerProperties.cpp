#include "services/reporting/PlayerProperties.h"

#include "analytics/consent/ComplianceManager.h"
#include "app/Environment.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "services/social/teams/TeamManager.h"
#include "state/AdRevenue.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/Levels.h"
#include "state/PlayerNames.h"
#include "state/Purchases.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "state/UniversalGameConfiguration.h"

namespace client {

namespace {

using enum StatsUserProp;
struct PropertySetter {
    const std::function<void(StatsUserProp, json::value)>& setProperty;
    template <class T> void operator()(StatsUserProp property, T&& value) const {
        setProperty(property, json::value(std::forward<T>(value)));
    }
};
using game::Player;

constexpr std::pair<StatsUserProp, int> resources[] = {
    {coins_balance, KnownETs::Coins},
    {gems_balance, KnownETs::ResourceGems},
    {collection_curr_001, KnownETs::CollectionEventResource001},
    {collection_curr_002, KnownETs::CollectionEventResource002},
    {collection_curr_003, KnownETs::CollectionEventResource003},
    {collection_curr_004, KnownETs::CollectionEventResource004},
    {collection_curr_005, KnownETs::CollectionEventResource005},
    {collection_curr_006, KnownETs::CollectionEventResource006},
    {collection_curr_007, KnownETs::CollectionEventResource007},
};

/// Properties for analytics that are computed from the player's record alone.
constexpr std::pair<StatsUserProp, json::value (*)(const Player&)> recordProperties[] = {
    {iap_spent, [](const Player& player) -> json::value { return game::GetTotalLifetimeIapSpendDollars(player); }},
    {subs_spent,
     [](const Player& player) -> json::value { return game::GetTotalLifetimeSubscriptionSpendDollars(player); }},
    {ads_spent, [](const Player& player) -> json::value { return player.lifetime_ads_rev_dollars(); }},
    {ltv, [](const Player& player) -> json::value { return game::GetTotalLifetimeValueDollars(player); }},
    {iap_count, [](const Player& player) -> json::value { return game::GetIAPPurchaseCount(player); }},
    {TRVS, [](const Player& player) -> json::value { return game::GetFlag(player, game::Flag_WatchedRV, 0); }},
    {high_itt_loaded, [](const Player& player) -> json::value { return player.high_cpm_itt_load_count(); }},
    {high_rv_loaded, [](const Player& player) -> json::value { return player.high_cpm_rv_load_count(); }},
    {quibblets_score, [](const Player& player) -> json::value { return player.my_elo(); }},
    {xp_level,
     [](const Player& player) -> json::value { return game::GetLevelIndex(player, KnownETs::FeaturePlayerLevel) + 1; }},
    {friends_invited,
     [](const Player& player) -> json::value { return player.install_attribution().rewarded_installs_size(); }},
    {turns_played_features,
     [](const Player& player) -> json::value { return game::GetTurnsCompletedForFeatures(player); }}};

int WholeDays(platform::TimeSpan span) { return int(std::chrono::duration_cast<std::chrono::days>(span).count()); }

void DescribeAdFreeTime(const Player& player, platform::Time now, const PropertySetter& set) {
    const auto until = player.has_ad_free_date() ? std::optional(game::ToTime(player.ad_free_date())) : std::nullopt;
    const bool isSubscriber = game::AreAdsDisabled(player), isTimed = until && *until > now;
    set(ad_free, !GameConstants::AreAdsEnabled || isSubscriber || isTimed);
    set(ad_free_type, !GameConstants::AreAdsEnabled ? "game_disabled"
                      : isSubscriber                ? game::AreAdsDisabledReason(player).value_or("")
                      : isTimed                     ? "ad_free_time"
                                                    : "ads_enabled");
    set(ad_free_days_left, until ? WholeDays(*until - now) : 0);
}

void DescribeCosmetics(const game::LivePlayer& player, const PropertySetter& set) {
    const auto nameOf = [&](int etid) { return etid > 0 ? player.Templates().GetEntityTemplateName(etid) : "default"; };
    const game::CosmeticState& cosmetics = player.record.cosmetic_state();
    set(cosmetics_tile_in_use, nameOf(cosmetics.tile_style_etid()));
    set(cosmetics_board_status, cosmetics.placed_tile_styles_hidden() ? "OFF" : "ON");
    set(cosmetics_avatar_in_use, nameOf(cosmetics.avatar_state().avatar_etid()));
}

void DescribeTravelWorld(const game::LivePlayer& player, platform::Time now, const PropertySetter& set) {
    const auto& world = player.record.travel_world_state();
    const auto currentLocation = world.location_states().find(world.current_location());
    const bool isCurrentDone = world.current_location() > 0 && currentLocation != world.location_states().end() &&
                               currentLocation->second.completed();
    set(travel_currency, game::GetResourceValue(player, KnownETs::TravelWorldCurrency, now));
    set(travel_num_completed, int(world.location_states().size()) - !isCurrentDone);
}

void DescribeBackendTuning(const game::LivePlayer& player, const PropertySetter& set) {
    const auto* tuning = game::BackendTuning(player);
    if (!tuning) return;
    set(ugc_itt_freq, tuning->ITTFrequencySeconds());
    set(ugc_itt_unlock, tuning->ITTUnlockSeconds());
    set(ugc_rv_unlock, tuning->RVUnlockSeconds());
    set(ugc_banner_unlock, tuning->BannerUnlockSeconds());
    set(ugc_hard_currency_sv, tuning->HardCurrencyStartingValue());
    set(ugc_powerup_cost_1, tuning->PowerupCost1());
    set(ugc_powerup_cost_2, tuning->PowerupCost2());
    set(ugc_powerup_cost_3, tuning->PowerupCost3());
    set(ugc_powerup_cost_4, tuning->PowerupCost4());
}

void DescribeRecord(const game::LivePlayer& player, const PropertySetter& set) {
    const platform::Time now = GameTime::Now();
    const Player& record = player.record;
    for (const auto& [property, etid] : resources) set(property, game::GetResourceValue(player, etid, now));
    for (const auto& [property, read] : recordProperties) set(property, read(record));
    set(days_since_install, WholeDays(now - game::ToTime(record.install_date())));
    if (record.has_player_history()) set(TIS, record.player_history().forced_interstitials_seen());
    DescribeAdFreeTime(record, now, set);
    if (record.has_cosmetic_state()) DescribeCosmetics(player, set);
    if (record.has_travel_world_state()) DescribeTravelWorld(player, now, set);
    DescribeBackendTuning(player, set);
}

void DescribeTeam(const TeamManager* teams, const PropertySetter& set) {
    if (!teams || !teams->Enabled()) return set(team_type, "unknown");
    const Team* team = teams->MyTeam();
    set(team_type, !team ? "none" : team->IsNewbieGuild ? "newbie" : "regular");
    set(players_in_your_team, team ? json::value(team->Roster.size()) : json::value());
}

void DescribeAccount(const PropertySetter& set) {
    set(email, ""); // email address and name stay empty, since analytics must not receive them
    set(username, "");
    if (const auto& accounts = ServiceLocator::UserAccountManager; accounts && accounts->ActiveAccount())
        set(login, accounts->ActiveAccount()->GetAccountCredentialsTypeForStats());
    const auto& social = ServiceLocator::Social;
    DescribeTeam(social ? social->Teams.get() : nullptr, set);
    if (!social) return;
    if (GameState::Player && Feature::IsUnlocked(KnownETs::FeatureFriendsList)) {
        const auto& followed = social->Me().FollowingPlayerIds;
        const auto bots =
            std::ranges::count_if(followed, [&](std::int64_t id) { return Contains(social->Bots(), id); });
        set(friends_bots, bots);
        set(friends_humans, std::int64_t(followed.size()) - bots);
    }
    set(did_attribute_install, social->Me().HasAttributedInstall);
    set(actual_league, social->Me().CurrentLeague);
    set(friends_quantity, social->Friends().size());
    if (social->PushNotifs && GameState::Player) set(push_notifs_on, social->PushNotifs->GetPermissionAnswer() == true);
}

} // namespace

void DescribePlayerForAnalytics(const std::function<void(StatsUserProp, json::value)>& setProperty) {
    const PropertySetter set{setProperty};
    const auto facts = platform::Devices::Get().host.Facts();
    set(engine_device_model, facts.model);
    set(system_memory_mb, facts.memoryMB);
    set(release_build, GameConstants::IsReleaseBuild);
    if (const auto& environment = Environment::Current) {
        set(bl_version, environment->BirchloftVersion);
        if (const std::string id = environment->AdvertisingId(); !id.empty()) set(android_ad_id, id);
    }
    if (ServiceLocator::Preferences) set(locale, ServiceLocator::Preferences->Locale());
    if (GameState::Player) DescribeRecord(*GameState::Player, set);
    DescribeAccount(set);
    if (const auto& compliance = ServiceLocator::Compliance) {
        constexpr const char* statuses[] = {"Unknown", "NotRequired", "Required", "Obtained"};
        platform::ConsentGate& gate = platform::Devices::Get().consent;
        if (const std::string answer = compliance->CanRequestAdsImmediateString(); answer != "Uninitialized")
            set(cmp_can_request_ads, answer);
        set(cmp_consent_status, statuses[int(gate.Status())]);
        set(cmp_privacy_options_requirement_status, gate.RequiresOptions() ? "Required" : "NotRequired");
    }
}

} // namespace client
