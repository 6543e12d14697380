#include "services/reporting/AdjustManager.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/consent/ComplianceManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "platform/devices/Devices.h"
#include "services/identity/UserAccountManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerStats.h"
#include "state/RemoteConfigurationManager.h"
#include "state/RequirementValues.h"

namespace game {

PlayerCommand CreateUpdateAdjustLabelCommand(std::string label) {
    UpdateAdjustLabelCommand payload;
    payload.set_adjust_label(std::move(label));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const UpdateAdjustLabelCommand& command, CommandScope& scope) {
    scope.player.record.set_adjust_attribution_label(command.adjust_label());
    return OkResult();
}

void AddInstallLabelCommand(CommandTable& commands) { commands.Add<UpdateAdjustLabelCommand>(); }

} // namespace game

namespace client {

using platform::InstallSource;
using platform::Task;

namespace {

constexpr const char* boundCounterName = "ADID_Logged";
/// Advertising networks that pay players for installing games. The remote configuration can replace this list.
constexpr std::string_view rewardingNetworks =
    "RA,AA,Adjoe,Almedia,AppSamurai,AS,Benjamin,Bidease,CC,Copper,Cop,Exmox,exmox,Fluent,GL,BF,BlindFerret,KK,KC,MAF,"
    "Mistplay,Pogo,PI,Prodege,prodege,Prograd,Revu,SC,Tapjoy,taurusx,Taurusx,TA,TP,Vybs,Greatplay,GREATPLAY,MF,Snakzy";

bool ContainsOneOf(const std::string& network, std::string_view names) {
    return std::ranges::any_of(std::views::split(names, ','),
                               [&](auto name) { return !name.empty() && network.contains(std::string_view(name)); });
}

} // namespace

Task<void> AdjustManager::Init() {
    co_await ServiceLocator::Compliance->WaitForConsent();
    platform::Telemetry& service = platform::Devices::Get().telemetry;
    service.installSourceChanged.Add(*this, &AdjustManager::OnAttributionChanged);
    if (const auto id = co_await service.AttributionId()) adId = *id;
    // Uses the install source that is known from an earlier start. It was reported to analytics then, so it is not
    // reported again.
    if (const auto storedSource = co_await service.GetInstallSource(); storedSource && !source) source = *storedSource;
    UpdateManager::Register(*this);
}

void AdjustManager::OnAttributionChanged(const InstallSource& newSource) {
    source = newSource;
    isBound = false;
    const auto& analytics = ServiceLocator::Analytics;
    analytics->SetAttribution(newSource);
    analytics->Count(StatsAction::adjust_attribution_changed, {{StatsProp::adgroup, newSource.adgroup},
                                                               {StatsProp::adid, adId},
                                                               {StatsProp::ad_campaign, newSource.campaign},
                                                               {StatsProp::ad_creative, newSource.creative},
                                                               {StatsProp::ad_network, newSource.network},
                                                               {StatsProp::clickLabel, newSource.clickLabel},
                                                               {StatsProp::trackerName, newSource.trackerName},
                                                               {StatsProp::trackerToken, newSource.trackerToken}});
    analytics->SetPlayerProperty("adjust_cpi_pennies", GetCPIPennies());
    analytics->SetPlayerProperty("adjust_cpi_currency", json::value(GetAttributionCostCurrency()));
}

void AdjustManager::Update() {
    const auto& consent = ServiceLocator::Compliance; // checked in every update, since the player may withdraw consent
    if (!GameState::Player || !consent || consent->CurrentPermission() != ComplianceManager::Permission::Given) return;
    const std::string& storedLabel = GameState::Player->record.adjust_attribution_label();
    if (source && !source->clickLabel.empty() && source->clickLabel != storedLabel)
        WrapErrors(Enqueue(game::CreateUpdateAdjustLabelCommand(source->clickLabel)));
    if (ServiceLocator::UserAccountManager && adId != "Unknown" && !std::exchange(isBound, true)) WrapErrors(BindId());
}

Task<void> AdjustManager::BindId() {
    if (adId.empty() || game::GetCounterValue(*GameState::Player, boundCounterName) > 0) co_return;
    const AccountResult bound = co_await ServiceLocator::UserAccountManager->BindAdjustId(adId);
    if (bound.Successful) co_await Enqueue(game::CreateSetCounterCommand(boundCounterName, 1));
}

void AdjustManager::LogEvent(const std::string& name) { ServiceLocator::Analytics->LogMilestone(name); }

bool AdjustManager::LogEventOnce(const std::string& name) {
    const std::string flag = "Adjust_" + name;
    if (!GameState::Player || game::CheckFlag(*GameState::Player, flag)) return false;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
    LogEvent(name);
    return true;
}

void LogMilestone(StatsAction milestone) {
    Stats::Count(milestone);
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent(std::string(NameOf(milestone)));
}

void LogMilestoneOnce(StatsAction milestone) {
    const auto& adjust = ServiceLocator::Adjust;
    if (adjust && adjust->LogEventOnce(std::string(NameOf(milestone)))) Stats::Count(milestone);
}

void LogMatchInitiated() {
    if (!ServiceLocator::Adjust || !GameState::Player || !game::HasCompletedTutorial(*GameState::Player)) return;
    LogMilestone(StatsAction::match_initiated);
}

int AdjustManager::GetCPIPennies() const {
    if (!source || !source->costAmount || source->costCurrency != "USD") return -1;
    return std::isfinite(*source->costAmount) ? int(std::clamp(*source->costAmount, 0., 1000.)) * 100 : -1;
}

bool AdjustManager::IsIncentivized() {
    if (!source) return false;
    const auto& remote = ServiceLocator::RemoteConfiguration;
    const std::string names = remote ? remote->GetString("incent_networks") : "";
    if (!isIncentivized)
        isIncentivized = ContainsOneOf(source->network, names.empty() ? rewardingNetworks : std::string_view(names));
    return *isIncentivized;
}

bool AdjustManager::IsGreatPlayIncentivized() {
    if (source && !isGreatPlayIncentivized)
        isGreatPlayIncentivized = ContainsOneOf(source->network, "Greatplay,GREATPLAY");
    return isGreatPlayIncentivized.value_or(false);
}

void RegisterAttributionRequirements() {
    using game::LivePlayer, game::Requirement, game::Time;
    using game::RegisterRequirement;
    RegisterRequirement(game::InstallNetworkRequirement, [](const LivePlayer&, const Requirement& requirement, Time) {
        const auto& adjust = ServiceLocator::Adjust;
        const std::string network = adjust ? adjust->InstallNetwork() : "";
        return int(!network.empty() && ToUpper(network) == ToUpper(requirement.check_subject()));
    });
    RegisterRequirement(game::InstallCampaignRequirement, [](const LivePlayer&, const Requirement& requirement, Time) {
        const auto& adjust = ServiceLocator::Adjust;
        const std::string campaign = adjust ? adjust->InstallCampaign() : "";
        return int(!campaign.empty() && ToUpper(campaign).starts_with(ToUpper(requirement.check_subject())));
    });
    RegisterRequirement(game::IncentivizedNetworkRequirement, [](const LivePlayer&, const Requirement&, Time) {
        return int(ServiceLocator::Adjust && ServiceLocator::Adjust->IsIncentivized());
    });
    RegisterRequirement(game::GreatplayNetworkRequirement, [](const LivePlayer&, const Requirement&, Time) {
        return int(ServiceLocator::Adjust && ServiceLocator::Adjust->IsGreatPlayIncentivized());
    });
    RegisterRequirement(game::CPIRequirement, [](const LivePlayer&, const Requirement&, Time) {
        return ServiceLocator::Adjust ? ServiceLocator::Adjust->GetCPIPennies() : -1;
    });
    game::FeatureHooks::IsInstallIncentivized = [] {
        return ServiceLocator::Adjust && ServiceLocator::Adjust->IsIncentivized();
    };
    game::FeatureHooks::LogAdsMilestone = [](bool isFirst) {
        if (ServiceLocator::Adjust)
            ServiceLocator::Adjust->LogEvent(isFirst ? "ad_rev_50_cents_unique" : "ad_rev_milestone");
    };
    game::FeatureHooks::LogMatchCompleted = [](int matchesStarted) {
        const auto& adjust = ServiceLocator::Adjust;
        if (!adjust) return;
        adjust->LogEvent("match_completed");
        for (int count = 1; count <= std::min(3, std::max(1, matchesStarted)); ++count)
            adjust->LogEventOnce(fmt::format("match_{}_completed", count));
    };
}

} // namespace client
