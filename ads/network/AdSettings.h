#pragma once

#include <deque>
#include <expected>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

/// A place in the game that shows ads, with the ad unit from which its ads are loaded.
struct AdPlacement {
    std::string Unit;         // id of the ad unit at the ad network
    std::string FriendlyName; // the game's name for the place; several ad units may have the same name
    std::string Size, Position, Color, StatsName, ExperimentToSetEnabled;
    bool Enabled = false;

    const std::string& NameForStats() const { return StatsName.empty() ? Unit : StatsName; }
    /// Whether this is a high-CPM ad unit. Its ads bring more revenue, but are available less often.
    bool IsHighCpm() const { return NameForStats() == "highcpm"; }
};

/// The game's credentials for one ad network.
struct AdProvider {
    std::string ApiKey, AppId;
};

/// Whether the game may request ads. If the player's consent is required, it must have been given. In an experiment,
/// devices on which ads are known to break the game request none.
bool MayRequestAds();

/// The ad placements and network keys of one platform.
struct AdSettings {
    bool Enabled = false;
    std::string MediationKey, AmazonAPSAppId, IronSrcAppKey, NeftaApiKey;
    /// A deque, so that pointers to its elements stay valid when a placement is added.
    std::deque<AdPlacement> Placements;
    std::vector<AdPlacement> AmazonAPSPlacements;
    std::map<std::string, AdProvider> Providers;
    /// For developers: simulates that there are no ads, or no high-CPM ones.
    bool TestNoAdFill = false, TestNoHighCpmAdFill = false;

    /// Parses the settings for a platform, "Android" or "iOS". Fails if the settings for either platform are invalid.
    static std::expected<AdSettings, std::string> Parse(std::string_view json, std::string_view platform);

    /// Enables or disables the placements that depend on an experiment, according to the current player's variants.
    void OnPlayerExperimentsLoaded();
    /// Returns all placements with this name in the order of the settings. Includes disabled ones.
    std::vector<const AdPlacement*> FindByName(std::string_view friendlyName) const;
    const AdPlacement* FindFirstEnabled(std::string_view friendlyName) const { return Next(friendlyName, ""); }
    /// Returns the placement from which to load the next ad; null if all are disabled. This is the placement of
    /// `lastUnit` again, unless an experiment makes the placements take turns.
    const AdPlacement* Next(std::string_view friendlyName, std::string_view lastUnit) const;
    const AdPlacement* FindByUnit(std::string_view unit) const;
    /// Returns the name of the ad unit for analytics; empty if the unit is unknown.
    std::string GetStatsName(std::string_view unit) const;
    /// Adds a placement for `overrideUnit`, copied from the placement of `unit`. It becomes the first placement, or the
    /// last one if `isAdvice` is true.
    void AddOverride(const std::string& unit, const std::string& overrideUnit, bool isAdvice = false);
};

} // namespace client
