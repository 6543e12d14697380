#pragma once

#include "ads/planner/AdPacing.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

using MaybeInterstitial = std::optional<InterstitialResult>;

// --- Whether an interstitial comes now, and what comes with it.

/// Whether one that pays well is ready and may come at any time.
bool HighAggReady();
MaybeInterstitial GetAdPrompt(const std::string& context);
/// At the start of a turn: only one that pays well.
MaybeInterstitial GetHighCpmAdPrompt(const std::string& context);
/// For developers: one at every opportunity.
MaybeInterstitial TestForceInterstitial(const std::string& context);

/// What has a rhythm of its own, such as a puzzle or a daily match, says itself when it is time for an ad.
bool HasOwnRhythm(std::string_view mode);
MaybeInterstitial GetModeInterstitial(std::string_view mode);
/// Whoever has watched a video of his own will is left alone for some minutes, under an experiment.
bool RestsAfterVideo();
/// Between the turns of a duel, which has few of them.
MaybeInterstitial GetDuelMatchInterstitialPrompt(const std::string& context, int turnCount);

} // namespace client
