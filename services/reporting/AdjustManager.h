#pragma once

#include "app/UpdateManager.h"
#include "platform/core/Task.h"
#include "platform/devices/Telemetry.h"
#include "state/Commands.h"

namespace game {

/// Stores the label of the link that the player clicked before installing the game.
PlayerCommand CreateUpdateAdjustLabelCommand(std::string label);
void AddInstallLabelCommand(CommandTable& commands);

} // namespace game

namespace client {

/// Finds out which advertising brought the player, if the player consents, and reports milestones to the attribution
/// service.
class AdjustManager : public IUpdateable {
public:
    platform::Task<void> Init();

    // --- Milestones go to the attribution service under their name.
    void LogEvent(const std::string& name);
    /// Logs a milestone once per player, on all devices together. Returns whether it did so now.
    bool LogEventOnce(const std::string& name);

    // --- "Unknown" until the attribution arrives.
    std::string InstallNetwork() const { return source ? source->network : "Unknown"; }
    std::string InstallCampaign() const { return source ? source->campaign : "Unknown"; }
    std::string GetAttributionCostCurrency() const { return source ? source->costCurrency : "Unknown"; }
    /// The cost of the installation in whole dollars, times 100; -1 if unknown or in another currency.
    int GetCPIPennies() const;
    /// Whether an advertiser rewards the player for installing the game. Once known, it stays the same until the game
    /// exits.
    bool IsIncentivized();
    /// Whether that advertiser is GreatPlay, which has rules of its own.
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

/// Reports a milestone to attribution and analytics.
void LogMilestone(StatsAction milestone);
/// Reports a milestone once per player.
void LogMilestoneOnce(StatsAction milestone);
/// Reports that the player has started a match, once the tutorial is completed.
void LogMatchInitiated();

/// Registers the requirements that depend on the attribution.
void RegisterAttributionRequirements();

} // namespace client
