#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// An engagement factor adjusts a value of the game, such as the points needed for an achievement, to how much the
/// player plays. The content record `engagementModEtid` defines the possible factors. The player's factor is stored
/// under `uniqueValueId`. It then stays the same until it is refreshed or cleared, even if the player's activity or the
/// content changes. Features that use the same `uniqueValueId` share the factor.

/// Returns the stored factor. If none is stored, returns the factor that would apply now, without storing it. Returns
/// none if the content record is missing, its requirements are not met, or the player's activity is in none of its
/// ranges.
std::optional<float> FindEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                            const std::string& uniqueValueId, Time now);
/// Like FindEngagementModValue, but if no factor is stored, also stores the returned one. With `forceRefresh`, replaces
/// the stored factor by the one that applies now.
std::optional<float> TryGetEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                              const std::string& uniqueValueId, Time now, bool forceRefresh = false);
/// Returns the base value multiplied by the factor, or just the base value if there is no factor. Stores the factor,
/// like TryGetEngagementModValue.
float GetValueModifiedByEngagement(const LivePlayer& player, float baseValue, int engagementModEtid,
                                   const std::string& uniqueValueId, Time now);
/// Like the function above, for whole numbers. Halves are rounded to the nearest even number.
int GetValueModifiedByEngagement(const LivePlayer& player, int baseValue, int engagementModEtid,
                                 const std::string& uniqueValueId, Time now);
void ForceRefreshEngagementModValue(const LivePlayer& player, int engagementModEtid, const std::string& uniqueValueId,
                                    Time now);
platform::Task<void> ClearEngagementModValue(std::string uniqueValueId);

PlayerCommand CreateSetEngagementModValueCommand(std::string id, float value);
PlayerCommand CreateClearEngagementModValueCommand(std::string id);
PlayerCommand CreateForceResetAllEngagementModValuesCommand();
void AddEngagementModCommands(CommandTable& commands);

} // namespace game
