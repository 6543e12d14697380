#pragma once

#include <deque>
#include <expected>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// One place where ads come from.
struct AdPlacement {
    std::string Unit;         // what the network knows it by
    std::string FriendlyName; // what the game calls it; several units may share that
    std::string Size, Position, Color, StatsName, ExperimentToSetEnabled;
    bool Enabled = false;

    /// Advertisers pay more there, and it is empty more often.
    bool IsHighCpm() const { return StatsName == "highcpm"; }
    const std::string& NameForStats() const { return StatsName.empty() ? Unit : StatsName; }
};

/// All placements of this kind of device, and the keys of the networks.
struct AdSettings {
    bool Enabled = false;
    std::string MediationKey, AmazonAPSAppId, IronSrcAppKey, NeftaApiKey;
    /// One that is added later moves none of the others: somebody may be showing them.
    std::deque<AdPlacement> Placements;
    std::vector<AdPlacement> AmazonAPSPlacements;

    static std::expected<AdSettings, std::string> Parse(std::string_view json, std::string_view platform);

    /// Players' experiments switch some of them on and off.
    void OnPlayerExperimentsLoaded();
    /// In the order of the settings.
    std::vector<const AdPlacement*> Named(std::string_view friendlyName) const;
    const AdPlacement* FirstEnabled(std::string_view friendlyName) const;
    /// The one after that unit, round and round; the first one for an unknown unit.
    const AdPlacement* After(std::string_view friendlyName, std::string_view unit) const;
    const AdPlacement* WithUnit(std::string_view unit) const;
    /// Another unit stands in for this one from now on, and comes first.
    void Override(const std::string& unit, const std::string& other);
};

} // namespace client
