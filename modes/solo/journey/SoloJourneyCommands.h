#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace game {

class CommandTable;

/// Returns the player's state in the event; an empty state if the player has not begun it.
const SoloJourneyLocalState& SoloJourneyOf(const Player& player, std::int64_t eventId);

/// Stores the index of the configuration that the levels come from, so that they do not change later.
PlayerCommand CreateSoloJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex);
/// Whether the player was on this journey before another one replaced it. The command returns to it.
bool CanResumeSoloJourney(const Player& player, std::int64_t eventId);
PlayerCommand CreateResumeSoloJourneyCommand(std::int64_t eventId);
/// Starts the next level with this board.
PlayerCommand CreateSoloJourneyGamePlayCommand(std::int64_t eventId, std::string difficulty, SoloBoard board);
/// Grants the prize of a finished journey once; otherwise grants nothing.
PlayerCommand CreateClaimSoloJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& grants);
void AddSoloJourneyCommands(CommandTable& commands);

} // namespace game
