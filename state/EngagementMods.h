#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Factors that change values of the game, such as the points needed for an achievement, according to how much the
/// player plays. The first factor for an id is stored in the player's record. It then stays the same until it is
/// refreshed or cleared, even if the content changes. Features that use the same id share the factor.

/// Returns the stored factor. If none is stored, returns the factor that would apply now, without storing it. Returns
/// none if the content record is missing, its requirements are not met, or the player's activity is in none of its
/// ranges.
std::optional<float> FindEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                            const std::string& uniqueValueId, Time now);
/// Like FindEngagementModValue, but stores the factor if none was stored. With `forceRefresh`, always computes and
/// stores a new factor.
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
