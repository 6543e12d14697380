#pragma once

#include "match/lobby/MatchOpener.h"

namespace client {

class BaseScene;

// What the buttons for new matches do, on all screens. Errors are shown to the player.

/// Begins the match and opens it.
platform::Errand<void> BeginAndOpen(BaseScene& scene, NewMatch newMatch);
/// Begins a match against a random opponent.
platform::Errand<void> BeginRandomMatch(BaseScene& scene);
/// Begins a match with little time for each turn.
platform::Errand<void> BeginFastMatch(BaseScene& scene);
platform::Errand<void> BeginDuelMatch(BaseScene& scene);
/// Begins a match against a bot, on the device.
platform::Errand<void> BeginPracticeMatch(BaseScene& scene);
/// Begins a match against a bot, but does not open it. Returns the match's id; empty if none has begun.
platform::Errand<std::string> BeginPractice(BaseScene& scene, std::string difficulty, std::string source,
                                            std::string rematchOf = {});
/// Begins a match for gems, at the table with this buy-in.
platform::Errand<void> BeginTableStakesMatch(BaseScene& scene, int buyIn);

/// Explains duels, or else fast matches. Returns whether the player wants to play one now.
platform::Task<bool> ExplainMode(bool isDuel, bool isFirst);
/// Explains the mode before the player's first match; later returns true at once.
platform::Task<bool> ExplainModeOnce(bool isDuel);

/// Return the id of the screen for new matches, and of the one for tables. An experiment replaces both screens.
std::string NewMatchScreen();
std::string TablesScreen();

} // namespace client
