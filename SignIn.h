#pragma once

#include "platform/core/Task.h"

namespace client {

enum class SignInProvider { Facebook, Apple, Google };

struct SignInResult {
    bool Successful = false;
    bool DidCancel = false;
    bool DidSwitchAccounts = false; ///< the caller restarts the game, to load the other player
    bool IsNewAccount = false;
    int ErrorCode = 0; ///< of the identity service
};

/// Signs in with an account that the player has elsewhere, and counts how that went.
platform::Task<SignInResult> SignInWith(SignInProvider provider);
/// Whether the active account can be reached through that one.
bool IsSignedInWith(SignInProvider provider);

} // namespace client
