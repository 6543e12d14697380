#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// An engagement factor adapts a value, such as the points needed for a goal, to the player's turns per day. The value
/// is multiplied by the factor.

/// Returns the stored factor. If there is none, computes the current factor, but does not store it.
std::optional<float> FindEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                            const std::string& uniqueValueId, Time now);
/// Returns the stored factor. If there is none, or if `forceRefresh` is true, computes the current factor and stores
/// it.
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
