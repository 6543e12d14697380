#pragma once

#include "match/lobby/MatchOpener.h"

namespace client {

class BaseScene;

// What the buttons of a new match begin, on whichever screen they stand. What goes wrong is told on the way.

/// Begins the match and opens it.
platform::Errand<void> BeginAndOpen(BaseScene& scene, NewMatch wanted);
/// Begins a match against whoever is there.
platform::Errand<void> BeginRandomMatch(BaseScene& scene);
/// With little time for each turn.
platform::Errand<void> BeginFastMatch(BaseScene& scene);
platform::Errand<void> BeginDuelMatch(BaseScene& scene);
/// Against the computer, on the device.
platform::Errand<void> BeginPracticeMatch(BaseScene& scene);
/// The id of the match; empty when none has begun.
platform::Errand<std::string> BeginPractice(BaseScene& scene, std::string difficulty, std::string source,
                                            std::string rematchOf = {});
/// For gems, at a table with this buy-in.
platform::Errand<void> BeginTableStakesMatch(BaseScene& scene, int buyIn);

/// What a duel is, or else a quick match. Whether the player wants one now.
platform::Task<bool> ExplainMode(bool isDuel, bool isFirst);
/// Before his first one; later nobody is asked.
platform::Task<bool> ExplainModeOnce(bool isDuel);

/// The screen on which new matches begin, and that of the tables: an experiment has others.
std::string NewMatchScreen();
std::string TablesScreen();

} // namespace client
