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

/// Returns the first prompt for `transition` that is due. Returns none while a dialog is open. During a tutorial, only
/// prompts at the start of a turn can be due.
MaybeInterstitial FindDuePrompt(Transition transition, const std::string& context);
/// Shows the chosen prompt. Returns whether the player has accepted a prompt, seen an ad, or was asked to rate the
/// game.
platform::DetachedTask<bool> DisplayPlanned(InterstitialResult planned);
/// Shows the prompt that is due when the player moves to another screen. Returns false if no prompt was shown.
platform::DetachedTask<bool> ShowDuePrompt(Transition transition, std::string context);

void RegisterPlanner(Features& features);

} // namespace client
