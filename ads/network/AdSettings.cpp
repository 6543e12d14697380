#include "ads/network/AdSettings.h"

#include "analytics/consent/ComplianceManager.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

namespace {

/// Reads one placement. Returns an error if it names no ad unit.
std::expected<AdPlacement, std::string> ReadPlacement(const json::value& value, std::string_view friendlyName) {
    const json::object* members = value.if_object();
    std::string unit = members ? SafeGetString(*members, "PlacementName") : "";
    if (unit.empty()) return std::unexpected("Failed to parse placement settings, no name was provided");
    return AdPlacement{.Unit = std::move(unit),
                       .FriendlyName = std::string(friendlyName),
                       .Size = SafeGetString(*members, "Size"),
                       .Position = SafeGetString(*members, "Position"),
                       .Color = SafeGetString(*members, "Color"),
                       .StatsName = SafeGetString(*members, "PlacementStatsName"),
                       .ExperimentToSetEnabled = SafeGetString(*members, "ExperimentToSetEnabled"),
                       .Enabled = SafeGetBool(*members, "Enabled")};
}

using Placements = std::expected<std::vector<AdPlacement>, std::string>;

/// Reads the placements under `key`. Each name there has either one placement or a list of placements.
Placements ReadPlacements(const json::object& platform, std::string_view key) {
    std::vector<AdPlacement> placements;
    const json::object* entries = SafeGetDict(platform, key);
    if (!entries) return placements;
    for (const auto& [name, value] : *entries) {
        if (!value.is_array()) {
            auto singlePlacement = ReadPlacement(value, name);
            if (!singlePlacement) return std::unexpected(std::move(singlePlacement.error()));
            placements.push_back(std::move(*singlePlacement));
            continue;
        }
        for (const json::value& entry : value.get_array())
            if (auto placement = ReadPlacement(entry, name))
                placements.push_back(std::move(*placement));
            else
                logger.Error("Failed to parse placement configuration {}: {}", std::string_view(name),
                             placement.error());
    }
    return placements;
}

std::map<std::string, AdProvider> ReadProviders(const json::object& platform) {
    std::map<std::string, AdProvider> providers;
    const json::object* entries = SafeGetDict(platform, "Configuration");
    if (!entries) return providers;
    for (const auto& [name, value] : *entries)
        if (const json::object* provider = value.if_object())
            providers[name] = {SafeGetString(*provider, "ApiKey"), SafeGetString(*provider, "AppId")};
        else
            logger.Error("Failed to parse provider config for {} was not a dictionary", std::string_view(name));
    return providers;
}

std::expected<AdSettings, std::string> ReadPlatform(const json::object& section, std::string_view name) {
    const json::object* platformSection = SafeGetDict(section, name);
    if (!platformSection)
        return std::unexpected(fmt::format("Failed to parse platform settings for {} was not set", name));
    AdSettings settings{.Enabled = SafeGetBool(*platformSection, "Enabled"),
                        .MediationKey = SafeGetString(*platformSection, "MediationKey"),
                        .AmazonAPSAppId = SafeGetString(*platformSection, "AmazonAPSAppId"),
                        .IronSrcAppKey = SafeGetString(*platformSection, "IronSrcAppKey"),
                        .NeftaApiKey = SafeGetString(*platformSection, "NeftaApiKey")};
    if (settings.MediationKey.empty())
        return std::unexpected(fmt::format("Failed to parse platform ad settings {} - no mediation key", name));
    if (!settings.Enabled) return settings;
    auto placements = ReadPlacements(*platformSection, "Placements");
    if (!placements) return std::unexpected(std::move(placements.error()));
    settings.Placements.assign(placements->begin(), placements->end());
    auto bidPlacements = ReadPlacements(*platformSection, "AmazonAPSPlacements");
    if (!bidPlacements) return std::unexpected(std::move(bidPlacements.error()));
    settings.AmazonAPSPlacements = std::move(*bidPlacements);
    settings.Providers = ReadProviders(*platformSection);
    return settings;
}

} // namespace

bool MayRequestAds() {
    const auto& compliance = ServiceLocator::Compliance;
    return !GameState::ShouldAdRestrictDevice() && compliance &&
           compliance->CurrentPermission() == ComplianceManager::Permission::Given;
}

std::expected<AdSettings, std::string> AdSettings::Parse(std::string_view text, std::string_view platform) {
    const auto root = ParseJsonObject(text);
    if (!root) return std::unexpected("Failed to parse ad configuration - " + root.error());
    const json::object* networkSection = SafeGetDict(*root, "applovin"); // missing in older settings
    std::expected<AdSettings, std::string> requestedSettings =
        std::unexpected(fmt::format("there is no platform {}", platform));
    for (const std::string_view name : {"iOS", "Android"}) {
        auto settings = ReadPlatform(networkSection ? *networkSection : *root, name);
        if (!settings) return settings;
        if (name == platform) requestedSettings = std::move(settings);
    }
    return requestedSettings;
}

void AdSettings::OnPlayerExperimentsLoaded() {
    for (AdPlacement& placement : Placements)
        if (!placement.ExperimentToSetEnabled.empty())
            placement.Enabled = GetExperimentVariant(ExperimentName(placement.ExperimentToSetEnabled)) > 0;
}

std::vector<const AdPlacement*> AdSettings::FindByName(std::string_view friendlyName) const {
    std::vector<const AdPlacement*> matching;
    for (const AdPlacement& placement : Placements)
        if (placement.FriendlyName == friendlyName) matching.push_back(&placement);
    return matching;
}

const AdPlacement* AdSettings::Next(std::string_view friendlyName, std::string_view lastUnit) const {
    auto enabled = FindByName(friendlyName);
    std::erase_if(enabled, [](const AdPlacement* placement) { return !placement->Enabled; });
    if (enabled.empty()) return nullptr;
    const auto lastPlacement = std::ranges::find(enabled, lastUnit, &AdPlacement::Unit);
    if (lastPlacement == enabled.end()) return enabled.front();
    if (GetExperimentVariant(ExperimentNames::CycleAdUnits) <= 0) return *lastPlacement;
    return lastPlacement + 1 == enabled.end() ? enabled.front() : lastPlacement[1];
}

const AdPlacement* AdSettings::FindByUnit(std::string_view unit) const {
    const auto found = std::ranges::find(Placements, unit, &AdPlacement::Unit);
    return found == Placements.end() ? nullptr : &*found;
}

std::string AdSettings::GetStatsName(std::string_view unit) const {
    const AdPlacement* placement = FindByUnit(unit);
    return placement ? placement->NameForStats() : "";
}

void AdSettings::AddOverride(const std::string& unit, const std::string& overrideUnit, bool isAdvice) {
    if (FindByUnit(overrideUnit)) return;
    const auto reversedPlacements = Placements | std::views::reverse;
    const auto original = std::ranges::find(reversedPlacements, unit, &AdPlacement::Unit);
    if (original == reversedPlacements.end()) return logger.Error("Failed to assert override, failed to find clone");
    const AdPlacement& originalPlacement = *original;
    AdPlacement overridePlacement{.Unit = overrideUnit,
                                  .FriendlyName = originalPlacement.FriendlyName,
                                  .Position = originalPlacement.Position,
                                  .StatsName = originalPlacement.StatsName,
                                  .Enabled = true};
    isAdvice ? Placements.push_back(std::move(overridePlacement)) : Placements.push_front(std::move(overridePlacement));
    logger.Info("Added override for {} as {}", unit, overrideUnit);
}

} // namespace client
