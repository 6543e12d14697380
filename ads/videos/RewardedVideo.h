#pragma once

#include "state/FeatureHooks.h"
#include "ui/Features.h"

namespace game {

/// The player begins to watch one; the source says what for.
PlayerCommand CreateLogRewardedVideoSeenCommand(std::string source);
void AddVideoCommands(CommandTable& commands);

} // namespace game

namespace client {

/// Shows a video for a reward, for whoever offers one: dark screen, no sound of the game's own, and a word when there
/// is none after all.
platform::Errand<game::WatchedVideo> WatchRewardedVideo(game::RewardedVideoOffer offer);

void RegisterVideos(Features& features);
/// Puts ads of our own on the screen where somebody plays, not a script.
void ShowAdPlates();

} // namespace client
