#pragma once

#include <deque>
#include <expected>
#include <map>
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

    const std::string& NameForStats() const { return StatsName.empty() ? Unit : StatsName; }
    /// Advertisers pay more there, and it is empty more often.
    bool IsHighCpm() const { return NameForStats() == "highcpm"; }
};

/// What another network wants to know of the game.
struct AdProvider {
    std::string ApiKey, AppId;
};

/// Whether ads may be asked for now: not without consent, nor on devices that cannot bear them.
bool CanAskForAds();

/// All placements of this kind of device, and the keys of the networks.
struct AdSettings {
    bool Enabled = false;
    std::string MediationKey, AmazonAPSAppId, IronSrcAppKey, NeftaApiKey;
    /// One that is added later moves none of the others: somebody may be showing them.
    std::deque<AdPlacement> Placements;
    std::vector<AdPlacement> AmazonAPSPlacements;
    std::map<std::string, AdProvider> Providers;
    /// For developers: the game behaves as if there were no ad, or none that pays well.
    bool TestNoAdFill = false, TestNoHighCpmAdFill = false;

    /// What the document says for "Android" or "iOS". Both have to be sound, or none of it counts.
    static std::expected<AdSettings, std::string> Parse(std::string_view json, std::string_view platform);

    /// Players' experiments switch some of them on and off.
    void OnPlayerExperimentsLoaded();
    /// In the order of the settings, also those that are off.
    std::vector<const AdPlacement*> Named(std::string_view friendlyName) const;
    const AdPlacement* FirstEnabled(std::string_view friendlyName) const { return Next(friendlyName, ""); }
    /// What follows that unit: the same again, or under an experiment the next one, round and round.
    const AdPlacement* Next(std::string_view friendlyName, std::string_view lastUnit) const;
    const AdPlacement* WithUnit(std::string_view unit) const;
    /// As analytics knows it; empty for a unit of nobody.
    std::string StatsNameOf(std::string_view unit) const;
    /// Another unit may stand in for this one from now on; unless it was only advised, it comes first.
    void Override(const std::string& unit, const std::string& other, bool isAdvice = false);
};

} // namespace client
