#pragma once

#include "platform/core/Task.h"

namespace client {

/// FacebookLimited identifies the player, but does not allow tracking.
enum class SignInProvider { Facebook, Apple, Google, FacebookLimited };

struct SignInResult {
    bool Successful = false;
    bool DidCancel = false;
    bool DidSwitchAccounts = false; ///< the caller restarts the game, to load the other player
    bool IsNewAccount = false;
    int ErrorCode = 0; ///< of the identity service
};

/// Initialises the providers; once per start of the game.
platform::Task<void> StartSignInProviders();

/// Signs in with an account of that provider, and reports the result to analytics.
platform::Task<SignInResult> SignInWith(SignInProvider provider);
/// Whether the active account can be signed in to through that provider.
bool IsSignedInWith(SignInProvider provider);

/// Links the player's account at the social network, to find friends there. The game's account stays the same.
platform::Task<bool> ConnectToSocialNetwork();
/// Opens the network's own dialog for inviting friends. Completes when it is closed.
platform::Task<void> PromptInvite(std::string localizedText);

} // namespace client
