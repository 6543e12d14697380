#pragma once

#include "match/lobby/MatchOpener.h"

namespace client {

class BaseScene;

// Actions of the buttons that begin matches, on all screens. They show errors to the player.

/// Begins the match and opens it.
platform::DetachedTask<void> BeginAndOpen(BaseScene& scene, NewMatch newMatch);
/// Begins a match against a random opponent and opens it. For newcomers, begins a practice match instead.
platform::DetachedTask<void> BeginRandomMatch(BaseScene& scene);
/// Begins a match with little time for each turn, and opens it.
platform::DetachedTask<void> BeginFastMatch(BaseScene& scene);
platform::DetachedTask<void> BeginDuelMatch(BaseScene& scene);
/// Begins a practice match against a bot and opens it.
platform::DetachedTask<void> BeginPracticeMatch(BaseScene& scene);
/// Begins a practice match against a bot, but does not open it. Returns the match's id; empty if none has begun.
platform::DetachedTask<std::string> BeginPractice(BaseScene& scene, std::string difficulty, std::string source,
                                                  std::string rematchOf = {});
/// Begins a match with a buy-in of this many gems, and opens it.
platform::DetachedTask<void> BeginTableStakesMatch(BaseScene& scene, int buyIn);

/// Explains duels if `isDuel`, else fast matches. Returns whether the player wants to play such a match now.
platform::Task<bool> ExplainMode(bool isDuel, bool isFirst);
/// Explains the mode before the player's first match in it, and returns whether the player wants to play. In later
/// matches, returns true without an explanation.
platform::Task<bool> ExplainModeOnce(bool isDuel);

/// Returns the id of the screen on which the player begins a new match. An experiment replaces the default screen with
/// another one.
std::string NewMatchScreen();
/// Returns the id of the screen on which the player chooses the buy-in for a match for gems. Depends on the same
/// experiment as NewMatchScreen.
std::string StakesTablesScreen();

} // namespace client
