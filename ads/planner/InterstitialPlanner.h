#pragma once

#include "ads/planner/InterstitialDecision.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

struct Features;

/// The way of the player at which something may pop up. Each has its own list of what is asked, and in which order.
enum class Transition {
    Home,         // he has arrived there
    Between,      // two matches, puzzles or screens
    FirstMatches, // two matches, while he is new
    DuringMatch,  // two turns
    StartTurn,
    BackToLobby,
    LobbyToLevel,
    LevelAuto,
    LevelOver,
    LevelClick,
};

/// What comes up now, if anything does: the first of the list that is wanted and whose time has come.
MaybeInterstitial AskPlanner(Transition transition, const std::string& context);
/// Shows it, notes that, and what may follow. Whether the player did what he was asked to.
platform::Errand<bool> DisplayPlanned(InterstitialResult planned);
/// Chooses what fits the moment and shows it: for all who lead the player from one screen to another. Ends when nothing
/// is in the way any more; whether something was.
platform::Errand<bool> PromptAt(Transition transition, std::string context);

void RegisterPlanner(Features& features);

} // namespace client
