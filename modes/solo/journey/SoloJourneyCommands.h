#pragma once

#include "modes/solo/rules/SoloBoards.h"

namespace game {

class CommandTable;

/// Returns the player's state in the event. Returns an empty state if the player has not begun it, or has begun another
/// event since.
const SoloJourneyLocalState& SoloJourneyOf(const Player& player, std::int64_t eventId);

/// Stores the index of the event's configuration from which the levels are generated. The levels then stay the same,
/// even if the player later meets the requirements of another configuration.
PlayerCommand CreateSoloJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex);
/// Whether the player can resume a journey that another one has replaced in the player's record. This requires a backup
/// of its state.
bool CanResumeSoloJourney(const Player& player, std::int64_t eventId);
PlayerCommand CreateResumeSoloJourneyCommand(std::int64_t eventId);
/// Starts the next level of the journey on `board`.
PlayerCommand CreateSoloJourneyGamePlayCommand(std::int64_t eventId, std::string difficulty, SoloBoard board);
/// Grants the prize of a finished journey. If it was already claimed or the journey is not finished, grants nothing.
PlayerCommand CreateClaimSoloJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& grants);
void AddSoloJourneyCommands(CommandTable& commands);

} // namespace game
