#pragma once

#include "ads/planner/AdPacing.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

using MaybeInterstitial = std::optional<InterstitialResult>;

// --- Whether an interstitial is due, and what is shown with it

/// Whether a high-CPM interstitial is ready, and may ignore the usual frequency.
bool HighAggReady();
MaybeInterstitial GetAdPrompt(const std::string& context);
/// Returns only a high-CPM interstitial, for the start of a turn.
MaybeInterstitial GetHighCpmAdPrompt(const std::string& context);
/// Returns an interstitial at every opportunity, for developers.
MaybeInterstitial TestForceInterstitial(const std::string& context);

/// Whether the mode, such as a puzzle or a daily match, has its own rules for ads.
bool HasOwnAdRules(std::string_view mode);
MaybeInterstitial GetModeInterstitial(std::string_view mode);
/// Whether an experiment holds back interstitials for some minutes after a rewarded video.
bool IsInVideoCooldown();
/// Returns an interstitial between the turns of a duel, up to a configured turn.
MaybeInterstitial GetDuelMatchInterstitialPrompt(const std::string& context, int turnCount);

} // namespace client
