#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

// Players get a reward for opening the sign-up page of a partner company, even if they do not sign up there.

/// Opens the partner's page in the browser, and grants the reward 2 s later. `source` is "shop" or the name of another
/// screen.
platform::Task<void> FreecashSignUpFlow(std::string source);
/// If the reward is due, grants and shows it, and returns true.
platform::Task<bool> FreecashCheck();

} // namespace client

namespace game {

PlayerCommand CreateFreecashGrantCommand(Grant grant);
void AddFreecashCommands(CommandTable& commands);

} // namespace game
