#pragma once

#include "ui/places/AdPacing.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

using MaybeInterstitial = std::optional<InterstitialResult>;

// --- Whether an interstitial is due, and what is shown with it

/// Whether a high-CPM interstitial is ready and may be shown earlier than other ads.
bool HighAggReady();
MaybeInterstitial GetAdPrompt(const std::string& context);
/// Returns an interstitial with a high CPM if one is ready and due. Returns none if only other ads are ready.
MaybeInterstitial GetHighCpmAdPrompt(const std::string& context);
/// Returns an ad for developers who test ads. Returns none in release builds.
MaybeInterstitial TestForceInterstitial(const std::string& context);

/// Whether the game mode, such as a puzzle or a daily match, has its own rules for showing ads.
bool HasOwnAdRules(std::string_view mode);
MaybeInterstitial GetModeInterstitial(std::string_view mode);
/// Whether interstitials are paused because the player has watched a rewarded video in the last minutes. Such pauses
/// exist only in an experiment.
bool IsInVideoCooldown();
/// Returns the interstitial to show between two turns of a duel. Returns none if no ad is due, or if `turnCount` has
/// reached the limit in the content.
MaybeInterstitial GetDuelMatchInterstitialPrompt(const std::string& context, int turnCount);

} // namespace client
