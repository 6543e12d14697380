#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Factors that scale values of the game by how much the player plays. The first factor for an id is stored with the
/// player until it is refreshed or cleared, even if the content changes. Features with the same id share it.

/// Returns the stored factor, or the one that would apply now, without storing it. None if the content record is
/// missing, its requirements fail, or no band matches.
std::optional<float> FindEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                            const std::string& uniqueValueId, Time now);
/// Like FindEngagementModValue, but stores the factor.
std::optional<float> TryGetEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                              const std::string& uniqueValueId, Time now, bool forceRefresh = false);
/// Returns the base value if there is no factor.
float GetValueModifiedByEngagement(const LivePlayer& player, float baseValue, int engagementModEtid,
                                   const std::string& uniqueValueId, Time now);
/// Rounds half to even.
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
