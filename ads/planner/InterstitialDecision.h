#pragma once

#include "ads/planner/AdPacing.h"
#include "ads/planner/PlannedPrompts.h"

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

/// Whether this player sees interstitials at all, and one is there.
bool IsEligibleForItt();
/// After what has its own rhythm, such as a turn or a puzzle. The reason names it.
MaybeInterstitial GetModeInterstitial(const std::string& context, const std::string& reason, bool needsFeature,
                                      bool needsTurn);
MaybeInterstitial GetDuelMatchInterstitialPrompt(const std::string& context, int turnCount);

} // namespace client
