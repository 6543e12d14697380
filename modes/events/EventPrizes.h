#pragma once

#include "services/social/events/EventManager.h"
#include "state/Commands.h"

namespace game {

/// Gives an event's prize once, however often it is sent, and notes that he has had it: that of his place, or without
/// a threshold below 1 the one of so many that he reached by points.
PlayerCommand CreateLogEventRewardClaimedCommand(std::int64_t eventId, const std::vector<Grant>& grants,
                                                 std::string description, int threshold = -1);
void AddEventPrizeCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Those that have ended with the player among them and whose prize he has not had. The latest first.
std::vector<EventInstance> FindUnclaimedEvents();
/// The player has it when this ends, and whoever asked only shows it. None without an answer of the service: then the
/// event stays unclaimed.
platform::Errand<std::optional<EventManager::Claim>> ClaimEventPrize(EventInstance event);

} // namespace client
