#pragma once

#include <deque>
#include <expected>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// A place for ads in the game, and the unit that fills it.
struct AdPlacement {
    std::string Unit;         // the network's id
    std::string FriendlyName; // the game's name for the place; several units may share it
    std::string Size, Position, Color, StatsName, ExperimentToSetEnabled;
    bool Enabled = false;

    const std::string& NameForStats() const { return StatsName.empty() ? Unit : StatsName; }
    /// Whether this is a high-CPM unit, which pays more but has a lower fill rate.
    bool IsHighCpm() const { return NameForStats() == "highcpm"; }
};

/// The game's credentials for another ad network.
struct AdProvider {
    std::string ApiKey, AppId;
};

/// Whether ads may be requested: the player has consented, and the device is not excluded as a low-end one.
bool MayRequestAds();

/// The ad placements and network keys of one platform.
struct AdSettings {
    bool Enabled = false;
    std::string MediationKey, AmazonAPSAppId, IronSrcAppKey, NeftaApiKey;
    /// A deque, so that pointers to placements stay valid when others are added.
    std::deque<AdPlacement> Placements;
    std::vector<AdPlacement> AmazonAPSPlacements;
    std::map<std::string, AdProvider> Providers;
    /// For developers: simulates that there are no ads, or no high-CPM ones.
    bool TestNoAdFill = false, TestNoHighCpmAdFill = false;

    /// Returns the settings for "Android" or "iOS". Fails unless both sections are valid.
    static std::expected<AdSettings, std::string> Parse(std::string_view json, std::string_view platform);

    /// Enables and disables placements by the player's experiments.
    void OnPlayerExperimentsLoaded();
    /// Returns the placements in the order of the settings, including disabled ones.
    std::vector<const AdPlacement*> FindByName(std::string_view friendlyName) const;
    const AdPlacement* FirstEnabled(std::string_view friendlyName) const { return Next(friendlyName, ""); }
    /// Returns the enabled placement to use after `lastUnit`: the same one, or under an experiment the next in a cycle.
    /// The first one if `lastUnit` is not among them; null if all are disabled.
    const AdPlacement* Next(std::string_view friendlyName, std::string_view lastUnit) const;
    const AdPlacement* FindByUnit(std::string_view unit) const;
    /// Returns the unit's name for analytics; empty for an unknown unit.
    std::string StatsNameOf(std::string_view unit) const;
    /// Adds a placement for `overrideUnit`, modelled on that of `unit`. It comes first, so that it is used instead;
    /// with `isAdvice` it comes last.
    void Override(const std::string& unit, const std::string& overrideUnit, bool isAdvice = false);
};

} // namespace client
