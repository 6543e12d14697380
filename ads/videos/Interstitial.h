#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

/// Shows an ad that nobody has asked for. The context says between which screens, the reason why it is time for one.
/// Whether there was one to see; then the reward is given, if somebody has promised one for it.
platform::Errand<bool> ShowInterstitialAd(std::string context, std::string reason,
                                          std::vector<game::PlayerCommand> reward = {});

} // namespace client
