#pragma once

#include "app/UpdateManager.h"
#include "platform/core/Task.h"
#include "platform/devices/Telemetry.h"
#include "state/Commands.h"

namespace game {

/// Which link the player clicked before he installed the game.
PlayerCommand CreateUpdateAdjustLabelCommand(std::string label);
void AddInstallLabelCommand(CommandTable& commands);

} // namespace game

namespace client {

/// Where this player came from, once he has agreed that somebody looks into that; and the milestones on his way.
class AdjustManager : public IUpdateable {
public:
    platform::Task<void> Init();

    // --- Milestones go to the attribution service under their name.
    void LogEvent(const std::string& name);
    /// Once per player, on all his devices. Whether this was the time.
    bool LogEventOnce(const std::string& name);

    // --- "Unknown" while nobody has told.
    std::string InstallNetwork() const { return source ? source->network : "Unknown"; }
    std::string InstallCampaign() const { return source ? source->campaign : "Unknown"; }
    std::string GetAttributionCostCurrency() const { return source ? source->costCurrency : "Unknown"; }
    /// In whole dollars, times 100; -1 when it is not known in dollars.
    int GetCPIPennies() const;
    /// Whether an advertiser rewards the player for having installed the game. Once that is known it stays so until the
    /// game ends.
    bool IsIncentivized();
    /// Whether that advertiser is GreatPlay, who is treated apart.
    bool IsGreatPlayIncentivized();
    const std::string& AdId() const { return adId; }

private:
    void Update() override;
    float UpdateFrequencySeconds() const override { return 1; }
    void OnAttributionChanged(const platform::InstallSource& changed);
    platform::Task<void> BindId();

    std::optional<platform::InstallSource> source;
    std::string adId = "Unknown";
    std::optional<bool> isIncentivized, isGreatPlayIncentivized;
    bool isBound = false;
};

/// Something on the player's way, for attribution and analytics alike.
void CountMilestone(StatsAction milestone);
/// A milestone that counts once in a player's life.
void CountOnce(StatsAction milestone);
/// The player has begun a new match himself.
void LogMatchInitiated();

/// Requirements that ask where the player came from.
void AnswerFromInstallSource();

} // namespace client
