#include "ads/network/AdSettings.h"

#include "app/util/Json.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

namespace {

const platform::Log logger("client.AdSettings");

AdPlacement ReadPlacement(const json::object& from, std::string_view friendlyName) {
    return {.Unit = SafeGetString(from, "PlacementName"),
            .FriendlyName = std::string(friendlyName),
            .Size = SafeGetString(from, "Size"),
            .Position = SafeGetString(from, "Position"),
            .Color = SafeGetString(from, "Color"),
            .StatsName = SafeGetString(from, "PlacementStatsName"),
            .ExperimentToSetEnabled = SafeGetString(from, "ExperimentToSetEnabled"),
            .Enabled = SafeGetBool(from, "Enabled")};
}

/// Under each name one placement, or a list of them. What cannot be read is left out.
std::vector<AdPlacement> ReadPlacements(const json::object* named) {
    std::vector<AdPlacement> placements;
    if (!named) return placements;
    for (const auto& [name, value] : *named) {
        const json::array one{value};
        for (const json::value& entry : value.is_array() ? value.get_array() : one) {
            const json::object* found = entry.if_object();
            AdPlacement placement = found ? ReadPlacement(*found, name) : AdPlacement();
            if (placement.Unit.empty())
                logger.Error("Failed to parse placement configuration {}", std::string_view(name));
            else
                placements.push_back(std::move(placement));
        }
    }
    return placements;
}

} // namespace

std::expected<AdSettings, std::string> AdSettings::Parse(std::string_view text, std::string_view platform) {
    const auto root = ParseJsonObject(text);
    if (!root) return std::unexpected("Failed to parse ad configuration - " + root.error());
    const json::object* section = SafeGetDict(*root, "applovin");
    const json::object* found = SafeGetDict(section ? *section : *root, platform);
    if (!found) return std::unexpected(fmt::format("Failed to parse platform settings for {} was not set", platform));
    AdSettings settings{.Enabled = SafeGetBool(*found, "Enabled"),
                        .MediationKey = SafeGetString(*found, "MediationKey"),
                        .AmazonAPSAppId = SafeGetString(*found, "AmazonAPSAppId"),
                        .IronSrcAppKey = SafeGetString(*found, "IronSrcAppKey"),
                        .NeftaApiKey = SafeGetString(*found, "NeftaApiKey")};
    if (settings.MediationKey.empty())
        return std::unexpected(fmt::format("Failed to parse platform ad settings {} - no mediation key", platform));
    if (settings.Enabled) {
        const auto placements = ReadPlacements(SafeGetDict(*found, "Placements"));
        settings.Placements.assign(placements.begin(), placements.end());
        settings.AmazonAPSPlacements = ReadPlacements(SafeGetDict(*found, "AmazonAPSPlacements"));
    }
    return settings;
}

void AdSettings::OnPlayerExperimentsLoaded() {
    for (AdPlacement& placement : Placements)
        if (!placement.ExperimentToSetEnabled.empty())
            placement.Enabled = GetExperimentVariant(placement.ExperimentToSetEnabled) > 0;
}

std::vector<const AdPlacement*> AdSettings::Named(std::string_view friendlyName) const {
    std::vector<const AdPlacement*> named;
    for (const AdPlacement& placement : Placements)
        if (placement.FriendlyName == friendlyName) named.push_back(&placement);
    return named;
}

const AdPlacement* AdSettings::FirstEnabled(std::string_view friendlyName) const { return After(friendlyName, ""); }

const AdPlacement* AdSettings::After(std::string_view friendlyName, std::string_view unit) const {
    auto named = Named(friendlyName);
    const auto last = std::ranges::find(named, unit, &AdPlacement::Unit);
    if (last != named.end()) std::ranges::rotate(named, last + 1);
    const auto next = std::ranges::find_if(named, &AdPlacement::Enabled);
    return next == named.end() ? nullptr : *next;
}

const AdPlacement* AdSettings::WithUnit(std::string_view unit) const {
    const auto found = std::ranges::find(Placements, unit, &AdPlacement::Unit);
    return found == Placements.end() ? nullptr : &*found;
}

void AdSettings::Override(const std::string& unit, const std::string& other) {
    if (WithUnit(other)) return;
    const auto found = std::ranges::find(Placements, unit, &AdPlacement::Unit);
    if (found == Placements.end()) return logger.Error("Failed to assert override, failed to find clone");
    AdPlacement added = *found;
    added.Unit = other;
    added.Enabled = true;
    Placements.push_front(std::move(added));
    logger.Info("Added override for {} as {}", unit, other);
}

} // namespace client
