#pragma once

#include "state/FeatureHooks.h"
#include "ui/Features.h"

namespace game {

/// Records that the player starts a video. The source names the offer.
PlayerCommand CreateLogRewardedVideoSeenCommand(std::string source);
void AddVideoCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Shows a rewarded video. The game is covered and muted meanwhile, and an alert tells the player if the video cannot
/// be shown.
platform::DetachedTask<game::WatchedVideo> WatchRewardedVideo(game::RewardedVideoOffer offer);

void RegisterVideos(Features& features);
/// Shows the game's own ads in place of an ad network, in a desktop window.
void SimulateAds();

} // namespace client
