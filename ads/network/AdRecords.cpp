#include "ads/network/AdRecords.h"

#include "analytics/AnalyticsManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "services/reporting/AdjustManager.h"
#include "state/AdRevenue.h"
#include "state/ISimulationManager.h"
#include "state/ResourceStats.h"

using client::StatsAction;
using client::StatsProp;
using platform::AdFormat;

namespace {

/// How to count the views of one ad format in the player's record.
struct FormatCounters {
    AdFormat format;
    const char* source;   // name of the format in analytics
    const char* category; // category of the average CPM in the player's record; null if none is recorded
    std::int32_t (game::Player::*seenToday)() const;
    void (game::Player::*setSeenToday)(std::int32_t);
    std::int32_t (game::IncrementDailyAdsCommand::*increment)() const;
    void (game::IncrementDailyAdsCommand::*setIncrement)(std::int32_t);
    StatsAction impressionAction;
    std::optional<StatsAction> clickAction;
};
#define COUNTER(field) &game::Player::daily_##field##_views, &game::Player::set_daily_##field##_views
#define INCREMENT(field)                                                                                               \
    &game::IncrementDailyAdsCommand::field##_inc, &game::IncrementDailyAdsCommand::set_##field##_inc
const FormatCounters allFormats[] = {
    {AdFormat::Interstitial, "INTERSTITIAL", "itt", COUNTER(itt), INCREMENT(itt),
     StatsAction::interstitial_impression_ecpm, StatsAction::interstitial_clicked},
    {AdFormat::Rewarded, "REWARDED", "rv", COUNTER(rv), INCREMENT(rv), StatsAction::rewarded_impression_ecpm,
     StatsAction::rewarded_clicked},
    {AdFormat::Banner, "BANNER", "banner", COUNTER(banner), INCREMENT(banner), StatsAction::banner_impression_ecpm,
     StatsAction::banner_clicked},
    {AdFormat::Rectangle, "MREC", nullptr, COUNTER(mrec), INCREMENT(mrec), StatsAction::mrec_impression_ecpm,
     StatsAction::mrec_clicked},
    {AdFormat::Native, "NATIVE", nullptr, COUNTER(native), INCREMENT(native), StatsAction::native_impression_ecpm, {}},
    {AdFormat::AppOpen, "APP_OPEN", nullptr, COUNTER(app_open_ad), INCREMENT(app_open),
     StatsAction::app_open_ad_impression_ecpm, StatsAction::app_open_ad_clicked},
};
#undef COUNTER
#undef INCREMENT

const FormatCounters& GetFormatCounters(AdFormat format) {
    return *std::ranges::find(allFormats, format, &FormatCounters::format);
}

} // namespace

namespace game {

PlayerCommand CreateIncrementDailyAdsCommand(AdFormat format) {
    IncrementDailyAdsCommand payload;
    (payload.*GetFormatCounters(format).setIncrement)(1);
    return Command(std::move(payload));
}

PlayerCommand CreateLogAdRevenueCommand(std::string category, float observedCPM, bool isHighCPM) {
    LogAdRevenueCommand payload;
    payload.set_category_name(std::move(category));
    payload.set_observed_cpm(observedCPM);
    payload.set_is_high_cpm(isHighCPM);
    return Command(std::move(payload));
}

PlayerCommand CreateLogHighCPMCommand(bool isRV) {
    LogHighCPMCommand payload;
    payload.set_is_rv(isRV);
    return Command(std::move(payload));
}

PlayerCommand CreateLogHighCPMAdSeenCommand(bool isRV) {
    LogHighCPMAdSeenCommand payload;
    payload.set_is_rv(isRV);
    payload.set_is_itt(!isRV);
    return Command(std::move(payload));
}

PlayerCommand CreateLogIttQualityCommand(bool successful) {
    LogIttQualityCommand payload;
    payload.set_load_success(successful);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const IncrementDailyAdsCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    for (const FormatCounters& format : allFormats)
        (player.*format.setSeenToday)((player.*format.seenToday)() + (command.*format.increment)());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogAdRevenueCommand& command, CommandScope& scope) {
    RecordAdRevenue(scope.player, command.category_name(), command.observed_cpm(), scope.now, command.is_high_cpm());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogHighCPMCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    if (command.is_rv())
        player.set_high_cpm_rv_load_count(player.high_cpm_rv_load_count() + 1);
    else
        player.set_high_cpm_itt_load_count(player.high_cpm_itt_load_count() + 1);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogHighCPMAdSeenCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    player.set_high_cpm_itt_seen(player.high_cpm_itt_seen() + command.is_itt());
    player.set_high_cpm_rv_seen(player.high_cpm_rv_seen() + command.is_rv());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const LogIttQualityCommand& command, CommandScope& scope) {
    LogIttFeedback(scope.player, command.load_success());
    return OkResult();
}

void AddAdRecordCommands(CommandTable& commands) {
    commands.Add<IncrementDailyAdsCommand>(SavePolicy::Deferred);
    commands.Add<LogAdRevenueCommand>(SavePolicy::Deferred);
    commands.Add<LogHighCPMCommand>(SavePolicy::Deferred);
    commands.Add<LogHighCPMAdSeenCommand>(SavePolicy::Deferred);
    commands.Add<LogIttQualityCommand>(SavePolicy::Deferred);
}

} // namespace game

namespace client {

namespace {

/// An event for analytics. It is sent when the player has seen this number (`seen`) of high-CPM ads of this format.
struct HighCpmMilestone {
    AdFormat format;
    int seen;
    StatsAction action;
};
constexpr HighCpmMilestone highCpmMilestones[] = {
    {AdFormat::Interstitial, 5, StatsAction::itt_high_impression_5},
    {AdFormat::Interstitial, 10, StatsAction::itt_high_impression_10},
    {AdFormat::Interstitial, 15, StatsAction::itt_high_impression_15},
    {AdFormat::Rewarded, 1, StatsAction::rv_high_impression_1},
    {AdFormat::Rewarded, 5, StatsAction::rv_high_impression_5},
    {AdFormat::Rewarded, 10, StatsAction::rv_high_impression_10},
};

bool IsPlausible(double revenue) {
    constexpr double maxRevenuePerView = 10; // in dollars; a higher revenue is not plausible
    return std::isfinite(revenue) && revenue > 0 && revenue <= maxRevenuePerView;
}

const char* GetAdPlatformName(AdFormat format) { return format == AdFormat::Native ? "adMob" : "appLovinMax"; }

void ReportToAnalytics(const ShownAdInfo& ad, const FormatCounters& counters) {
    ServiceLocator::Analytics->LogAdImpression({.Source = counters.source,
                                                .AdUnitId = ad.Unit,
                                                .AdNetworkName = ad.Info.network,
                                                .Country = platform::Devices::Get().ads.CountryCode(),
                                                .AdNetworkPlacement = ad.Info.networkPlacement,
                                                .Placement = ad.Info.placement,
                                                .CreativeIdentifier = ad.Info.creative,
                                                .Revenue = ad.Info.revenue,
                                                .SegmentName = "deprecated",
                                                .AdPlatform = GetAdPlatformName(ad.Format),
                                                .Currency = ad.Info.currency});
}

/// Returns the analytics properties of the ad, of the current match or puzzle, and of this view.
StatsProps Describe(const ShownAdInfo& ad) {
    StatsProps properties{{StatsProp::ad_platform, std::string(GetAdPlatformName(ad.Format))},
                          {StatsProp::ad_unit_name, ad.Unit},
                          {StatsProp::waterfall, ad.StatsName}};
    AddProperties(properties, ad.Info);
    for (const StatsProps& additional : {game::CurrentActivity::Describe(), ad.Properties})
        for (const auto& [property, value] : additional) properties[property] = value;
    return properties;
}

void LogHighCpmView(AdFormat format, const StatsProps& properties) {
    const bool isRV = format == AdFormat::Rewarded;
    Stats::Count(isRV ? StatsAction::rewarded_impression_ecpm_highcpm
                      : StatsAction::interstitial_impression_ecpm_highcpm,
                 properties);
    const game::Player& player = *GameState::Player;
    const int seen = 1 + (isRV ? player.high_cpm_rv_seen() : player.high_cpm_itt_seen());
    for (const HighCpmMilestone& milestone : highCpmMilestones)
        if (milestone.format == format && milestone.seen == seen) client::LogMilestoneOnce(milestone.action);
}

void ReportAverageCpms() {
    for (const auto& [category, records] : GameState::Player->record.ad_revenue_records())
        ServiceLocator::Analytics->SetPlayerProperty("avg_" + category,
                                                     game::GetAverageCPM(*GameState::Player, category, 5));
}

} // namespace

void AddProperties(StatsProps& properties, const platform::AdInfo& info) {
    properties[StatsProp::ad_source] = info.network;
    properties[StatsProp::ad_creative] = info.creative;
    if (!info.waterfallName.empty()) {
        properties[StatsProp::mediation_waterfall_name] = info.waterfallName;
        properties[StatsProp::mediation_test_name] = info.waterfallTest;
        properties[StatsProp::mediation_latency] = float(info.waterfallMilliseconds) / 1000;
    }
    properties[StatsProp::mediation_dsp_name] = info.buyer;
}

void AddProperties(StatsProps& properties, const platform::DeviceError& error) {
    if (error.code == 0 && error.message.empty()) return;
    properties[StatsProp::mediation_error] = error.code;
    properties[StatsProp::mediation_message] = error.message;
    properties[StatsProp::mediation_error_details] = error.details;
}

void AddAverageCpms(StatsProps& properties, const std::string& category, bool isHighCpm) {
    constexpr std::pair<StatsProp, int> averages[] = {
        {StatsProp::average_1, 1}, {StatsProp::average_3, 3}, {StatsProp::average_5, 5}, {StatsProp::average_10, 10}};
    if (!GameState::Player) return;
    const std::string categoryKey = category + (isHighCpm ? "_high" : "_default");
    for (const auto& [property, samples] : averages)
        properties[property] = game::GetAverageCPM(*GameState::Player, categoryKey, samples);
}

StatsProps DescribeFailedLoad(const std::string& unit, const platform::DeviceError& error) {
    return {{StatsProp::ad_id, unit},
            {StatsProp::error, error.code},
            {StatsProp::message, error.message},
            {StatsProp::error_details, error.details},
            {StatsProp::ad_mediated_error, error.partnerMessage},
            {StatsProp::ad_mediated_error_code, error.partnerCode}};
}

void LogClick(const ShownAdInfo& ad) {
    if (const auto clickAction = GetFormatCounters(ad.Format).clickAction) Stats::Count(*clickAction, Describe(ad));
}

void RecordAdRevenueOfView(const ShownAdInfo& ad) {
    const double revenue = ad.Info.revenue;
    const FormatCounters& counters = GetFormatCounters(ad.Format);
    if (!IsPlausible(revenue))
        return logger.Warn("{} reports an implausible revenue of {} for {}", ad.Info.network, revenue, ad.Unit);
    if (!ServiceLocator::Analytics || !GameState::Player) return;
    ReportToAnalytics(ad, counters);

    StatsProps properties = Describe(ad);
    properties[StatsProp::ad_format] = std::string(counters.source);
    properties[StatsProp::currency] = ad.Info.currency;
    properties[StatsProp::value] = revenue;
    properties[StatsProp::estimated_ecpm] = revenue * 1000;
    if (!ad.AppKey.empty()) properties[StatsProp::mediation_app_key] = ad.AppKey;
    properties[StatsProp::daily_ad_view] = (GameState::Player->record.*counters.seenToday)() + 1;
    const bool isVideo = ad.Format == AdFormat::Rewarded || ad.Format == AdFormat::Interstitial;
    const bool isHighCpm = isVideo && ad.StatsName == "highcpm";
    if (isVideo) AddAverageCpms(properties, counters.category, isHighCpm);
    Stats::Count(counters.impressionAction, properties);

    std::vector<game::PlayerCommand> commands{game::CreateIncrementDailyAdsCommand(ad.Format)};
    if (isHighCpm) {
        LogHighCpmView(ad.Format, properties);
        commands.push_back(game::CreateLogHighCPMAdSeenCommand(ad.Format == AdFormat::Rewarded));
    }
    // The record adds up dollars only, so revenue in other currencies is left out.
    const bool isInDollars = ad.Info.currency == "USD";
    if (counters.category && isInDollars)
        commands.push_back(game::CreateLogAdRevenueCommand(counters.category, float(revenue * 1000), isHighCpm));
    if (isInDollars) game::TrackAdsRevenue(*GameState::Player, revenue);
    WrapErrors(EnqueueTogether(std::move(commands)));
    ReportAverageCpms();
}

} // namespace client
