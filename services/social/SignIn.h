#pragma once

#include "platform/core/Task.h"

namespace client {

/// The provider of an account with which players can sign in. FacebookLimited identifies the player, but does not allow
/// tracking.
enum class SignInProvider { Facebook, Apple, Google, FacebookLimited };

struct SignInResult {
    bool Successful = false;
    bool DidCancel = false;
    bool DidSwitchAccounts = false; ///< another player is active now, so the caller has to restart the game
    bool IsNewAccount = false;
    int ErrorCode = 0; ///< error code of the identity service; 0 for none
};

/// Initialises the providers of accounts with which players can sign in. Call it once at each start of the game.
platform::Task<void> StartSignInProviders();

/// Signs in with an account of this provider, and reports the result to analytics.
platform::Task<SignInResult> SignInWith(SignInProvider provider);
/// Whether the active account is linked to an account of this provider.
bool IsSignedInWith(SignInProvider provider);

/// Links the player's account at the social network, so that friends there can be found. The player's game account does
/// not change.
platform::Task<bool> ConnectToSocialNetwork();
/// Opens the social network's dialog for inviting friends. Completes when it is closed.
platform::Task<void> PromptInvite(std::string localizedText);

} // namespace client
