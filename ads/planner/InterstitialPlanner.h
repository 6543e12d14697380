#pragma once

#include "ads/planner/InterstitialDecision.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

struct Features;

/// The moments at which a prompt may open. Each has its own list of prompts, which are checked in order.
enum class Transition {
    Home,         // on arrival at the home screen
    Between,      // between two matches, puzzles or screens
    FirstMatches, // between two matches of a newcomer
    DuringMatch,  // between two turns
    StartTurn,
    BackToLobby,
    LobbyToLevel,
    LevelAuto,
    LevelOver,
    LevelClick,
};

/// Returns the first prompt of the transition's list that is available and due, if any.
MaybeInterstitial FindDuePrompt(Transition transition, const std::string& context);
/// Shows the prompt, records it, and shows what may follow it. Returns whether the player accepted.
platform::DetachedTask<bool> DisplayPlanned(InterstitialResult planned);
/// Shows the prompt that is due, if any; call it when the player moves from one screen to another. Completes once all
/// prompts are closed, and returns whether there was one.
platform::DetachedTask<bool> ShowDuePrompt(Transition transition, std::string context);

void RegisterPlanner(Features& features);

} // namespace client
