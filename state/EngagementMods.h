#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"

namespace game {

class CommandTable;

/// Numbers of the game that depend on how much somebody plays. The first factor found for an id stays with the player
/// until it is refreshed or cleared, whatever content says then. Features that use one id share one factor.

/// The factor that he has, or would get now; asking keeps nothing. None without such a record, where its requirements
/// fail, and where no band holds the player's days.
std::optional<float> FindEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                            const std::string& uniqueValueId, Time now);
/// The factor that he has or gets now; it stays his from now on.
std::optional<float> TryGetEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                              const std::string& uniqueValueId, Time now, bool forceRefresh = false);
/// The value itself where there is no factor.
float GetValueModifiedByEngagement(const LivePlayer& player, float baseValue, int engagementModEtid,
                                   const std::string& uniqueValueId, Time now);
/// Rounded, halves to the even neighbour.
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
