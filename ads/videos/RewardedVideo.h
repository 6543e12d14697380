#pragma once

#include "state/FeatureHooks.h"
#include "ui/Features.h"

namespace game {

/// Records that a rewarded video is about to be shown. `source` names the offer.
PlayerCommand CreateLogRewardedVideoSeenCommand(std::string source);
void AddVideoCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Shows a rewarded video, and covers and mutes the game meanwhile. If the video cannot be shown, an alert tells the
/// player.
platform::DetachedTask<game::WatchedVideo> WatchRewardedVideo(game::RewardedVideoOffer offer);

void RegisterVideos(Features& features);
/// Shows ads of the game itself when the game runs in a desktop window, where there is no ad network.
void SimulateAds();

} // namespace client
