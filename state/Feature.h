#pragma once

#include "state/Requirements.h"

namespace game {

class CommandTable;

/// Creates a command that records when the feature was first unlocked, and reports it to analytics.
PlayerCommand CreateLogFeatureUnlockedCommand(int featureEtid);
/// Whether the feature has ever been unlocked. It may be locked again now, for example if a new version of the content
/// has stricter requirements.
bool WasFeatureUnlocked(const Player& player, int featureEtid);
/// Whether the feature was unlocked more than two days ago.
bool WasFeatureUnlockedDaysAgo(const Player& player, int featureEtid, Time now);
/// Whether the feature was unlocked before today.
bool WasFeatureUnlockedBeforeToday(const Player& player, int featureEtid, Time now);
/// Whether the feature was announced to the player, or the player has opened it.
bool HasSeenNewFeatureDialog(const Player& player, int featureEtid);
PlayerCommand CreateMarkGenericNewFeatureDialogSeenCommand(int featureEtid);
/// Whether the feature was released after the player installed the game.
bool IsNewFeature(const LivePlayer& player, int featureEtid);
void AddFeatureCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Tells whether the current player can see and use optional features now, and records which ones the player has
/// opened.
namespace Feature {
/// Whether the feature may be shown and used. The first call that returns true also records in the player's record when
/// the feature was unlocked.
bool IsUnlocked(int featureEtid);
/// Whether the feature may be shown. It may still be locked.
bool IsVisible(int featureEtid);
/// Records that the player has opened the feature, so that it is not announced any more.
void MarkOpened(int featureEtid);
} // namespace Feature

/// Checks whether features are unlocked. Features that the content did not contain when the game started count as
/// locked.
class FeatureManager {
public:
    void Init(const game::LivePlayer& player);
    /// Whether the feature is unlocked. Ignores whether the feature is visible.
    bool IsFeatureUnlocked(int featureEtid) const;

private:
    std::set<int> features;
};

} // namespace client
