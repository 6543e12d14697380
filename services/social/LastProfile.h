#pragma once

#include "services/social/ProfileImageCache.h"

namespace client {

// Stores the player's name and picture for starts without a connection to the service.

void SaveLastProfile(const PlayerProfile& me);
// Empty if the player has never been online. The name is also empty if the player has not chosen one.
std::string GetLastPicture();
std::string GetLastName();
/// A name that the player chose offline, and why the service refused it. Stored until the player has read the message.
struct RefusedName {
    std::string Name;
    int ErrorCode = 0;
};
void SaveRefusedName(const RefusedName& refused);
bool IsNameRefused();
std::optional<RefusedName> TakeRefusedName();

/// Copies the player's name and picture to a new account, after the service has lost the old one.
platform::Task<void> CopyLastProfile(std::shared_ptr<ProfileImageCache> pictures);

} // namespace client
