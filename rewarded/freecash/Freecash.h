#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

// Players get a reward for opening the sign-up page of a partner company, even if they do not sign up there.

/// Opens the partner's page in the browser, and grants the reward 2 s later. `source` is "shop" or the name of another
/// screen.
platform::Task<void> FreecashSignUpFlow(std::string source);
/// If the player has opened the partner's page, but has not received the reward yet, grants and shows it. Returns
/// whether it has done so.
platform::Task<bool> FreecashCheck();

} // namespace client

namespace game {

PlayerCommand CreateFreecashGrantCommand(Grant grant);
void AddFreecashCommands(CommandTable& commands);

} // namespace game
