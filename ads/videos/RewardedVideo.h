#pragma once

#include "state/FeatureHooks.h"
#include "ui/Features.h"

namespace game {

/// Records that a rewarded video is about to be shown. `source` names the offer.
PlayerCommand CreateLogRewardedVideoSeenCommand(std::string source);
void AddVideoCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Shows a rewarded video, and grants its reward if the player has watched it. Covers and mutes the game meanwhile. If
/// the video cannot be shown, an alert tells the player. Does nothing while another ad or a payment is in progress.
platform::DetachedTask<game::WatchedVideo> WatchRewardedVideo(game::RewardedVideoOffer offer);

void RegisterVideos(Features& features);
/// Makes the game show its own ads in place of those of an ad network. For the desktop, which has no ad network.
void SimulateAds();

} // namespace client
