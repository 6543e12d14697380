#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace game {

class CommandTable;

/// The player's way through that event: his record if it is of this one, else that of somebody who has not begun.
const SoloJourneyLocalState& SoloJourneyOf(const Player& player, std::int64_t eventId);

/// Fixes by which configuration his levels are drawn.
PlayerCommand CreateSoloJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex);
/// Whether he was on this journey before another one took its place, and the way back to it.
bool CanTakeUpSoloJourney(const Player& player, std::int64_t eventId);
PlayerCommand CreateTakeUpSoloJourneyCommand(std::int64_t eventId);
/// Puts the board of the next level into play.
PlayerCommand CreateSoloJourneyGamePlayCommand(std::int64_t eventId, std::string difficulty, SoloBoard board);
/// Gives the prize of a finished journey, once. For any other it gives nothing.
PlayerCommand CreateClaimSoloJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& grants);
void AddSoloJourneyCommands(CommandTable& commands);

} // namespace game
