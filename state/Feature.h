#pragma once

#include "state/Requirements.h"

namespace game {

class CommandTable;

/// Notes and counts the first time that the player has this feature.
PlayerCommand CreateLogFeatureUnlockedCommand(int featureEtid);
/// Whether he has had it already. It stays open then, also when another version opens it later.
bool HasHadFeature(const Player& player, int featureEtid);
/// Whether he has had it for so long that it is no news any more.
bool IsOldFeature(const Player& player, int featureEtid, Time now);
/// Whether he has had it since another day.
bool HadFeatureYesterday(const Player& player, int featureEtid, Time now);
/// Whether it was announced to him, or he has found it himself.
bool HasSeenNewFeatureDialog(const Player& player, int featureEtid);
PlayerCommand CreateMarkGenericNewFeatureDialogSeenCommand(int featureEtid);
/// Whether it came into the game after this player did.
bool IsNewFeature(const LivePlayer& player, int featureEtid);
void AddFeatureCommands(CommandTable& commands);

} // namespace game

namespace client {

/// The gate before every optional part of the game, for the current player at this moment.
namespace Feature {
/// Whether it may be shown and used. The first time that it may, this is noted in the player's record.
bool IsUnlocked(int featureEtid);
/// Whether it may be shown, perhaps still locked.
bool IsVisible(int featureEtid);
/// The player has opened it, or sees what it does: nobody announces it to him any more.
void NoteMet(int featureEtid);
} // namespace Feature

/// Knows all features that the content had at the start.
class FeatureManager {
public:
    void Init(const game::LivePlayer& player);
    /// Whether the feature may be used, even where it is hidden.
    bool IsFeatureUnlocked(int featureEtid) const;

private:
    std::set<int> features;
};

} // namespace client
