#pragma once

#include "ads/planner/InterstitialDecision.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

struct Features;

/// The situations in which a prompt may open automatically. Each situation has a list of prompts, and the first prompt
/// in the list that is due opens.
enum class Transition {
    Home,         // on arrival at the home screen
    Between,      // between two matches, puzzles or screens
    FirstMatches, // between two matches of a new player
    DuringMatch,  // between two turns
    StartTurn,
    BackToLobby,
    LobbyToLevel,
    LevelAuto,
    LevelOver,
    LevelClick,
};

/// Returns the first prompt in the list for `transition` that is available and due, if any. Returns none while a dialog
/// is open. During a tutorial, only `Transition::StartTurn` can have a prompt.
MaybeInterstitial FindDuePrompt(Transition transition, const std::string& context);
/// Shows the prompt and records the player's answer. Another prompt or an ad may follow. Returns whether the player has
/// accepted a prompt, seen an ad, or was asked to rate the game.
platform::DetachedTask<bool> DisplayPlanned(InterstitialResult planned);
/// Call this when the player moves from one screen to another. Shows the prompt or ad that is due, if any, and waits
/// until it is closed. Returns whether something was shown.
platform::DetachedTask<bool> ShowDuePrompt(Transition transition, std::string context);

void RegisterPlanner(Features& features);

} // namespace client
