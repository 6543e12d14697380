#pragma once

#include "platform/core/Task.h"
#include "state/Commands.h"

namespace client {

// Players who sign up with our partner get a reward. It is due as soon as they have been sent there.

/// Opens the partner's page in the browser, and soon after pays. The source is "shop", or whichever screen asks.
platform::Task<void> FreecashSignUpFlow(std::string source);
/// Pays and celebrates a reward that is due; false when none is.
platform::Task<bool> FreecashCheck();

} // namespace client

namespace game {

PlayerCommand CreateFreecashGrantCommand(Grant grant);
void AddFreecashCommands(CommandTable& commands);

} // namespace game
