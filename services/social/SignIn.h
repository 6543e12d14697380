#pragma once

#include "platform/core/Task.h"

namespace client {

/// A limited log-in at the social network tells who the player is, but lets nobody follow him.
enum class SignInProvider { Facebook, Apple, Google, FacebookLimited };

struct SignInResult {
    bool Successful = false;
    bool DidCancel = false;
    bool DidSwitchAccounts = false; ///< the caller restarts the game, to load the other player
    bool IsNewAccount = false;
    int ErrorCode = 0; ///< of the identity service
};

/// Makes them ready; once per start of the game.
platform::Task<void> StartSignInProviders();

/// Signs in with an account that the player has elsewhere, and counts how that went.
platform::Task<SignInResult> SignInWith(SignInProvider provider);
/// Whether the active account can be reached through that one.
bool IsSignedInWith(SignInProvider provider);

/// Brings the player together with his friends at the social network. The account stays as it is.
platform::Task<bool> ConnectToSocialNetwork();
/// Opens the network's own dialog, in which he invites friends. Ends when it is closed.
platform::Task<void> PromptInvite(std::string localizedText);

} // namespace client
