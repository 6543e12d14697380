#pragma once

#include "app/UpdateManager.h"
#include "platform/core/Task.h"
#include "platform/devices/Telemetry.h"
#include "state/Commands.h"

namespace game {

/// Creates a command that stores the label of the link through which the player found the game.
PlayerCommand CreateUpdateAdjustLabelCommand(std::string label);
void AddInstallLabelCommand(CommandTable& commands);

} // namespace game

namespace client {

/// Install attribution: finds out through which advertisement the player has found the game.
class AdjustManager : public IUpdateable {
public:
    platform::Task<void> Init();

    // --- Reporting milestones to the attribution service, by name
    void LogEvent(const std::string& name);
    /// Reports a milestone only once per player. Returns whether it was reported now.
    bool LogEventOnce(const std::string& name);

    // --- These return "Unknown" until the attribution has arrived
    std::string InstallNetwork() const { return source ? source->network : "Unknown"; }
    std::string InstallCampaign() const { return source ? source->campaign : "Unknown"; }
    std::string GetAttributionCostCurrency() const { return source ? source->costCurrency : "Unknown"; }
    /// Returns the cost of this installation in US cents, rounded down to whole dollars. Returns -1 if the cost is
    /// unknown or in another currency.
    int GetCPIPennies() const;
    /// Whether an advertiser rewards the player for installing the game.
    bool IsIncentivized();
    /// Whether the player came through the network GreatPlay, for which the game has special rules.
    bool IsGreatPlayIncentivized();
    const std::string& AdId() const { return adId; }

private:
    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }
    void OnAttributionChanged(const platform::InstallSource& newSource);
    platform::Task<void> BindId();

    std::optional<platform::InstallSource> source;
    std::string adId = "Unknown";
    std::optional<bool> isIncentivized, isGreatPlayIncentivized;
    bool isBound = false;
};

/// Reports a milestone to the attribution service and to analytics.
void LogMilestone(StatsAction milestone);
/// Like LogMilestone, but only once per player.
void LogMilestoneOnce(StatsAction milestone);
/// Reports that the player has started a match. Does nothing before the tutorial is completed.
void LogMatchInitiated();

/// Registers the types of requirements that depend on install attribution. Also sets the hook that tells other features
/// whether the player was paid to install the game.
void RegisterAttributionRequirements();

} // namespace client
