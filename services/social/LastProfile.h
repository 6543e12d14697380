#pragma once

#include "services/social/ProfileImageCache.h"

namespace client {

// Stores the player's name and picture on the device, for starts without a connection to the service.

void SaveLastProfile(const PlayerProfile& me);
// These return the stored picture and name. Both are empty unless the current player was the last one who was online on
// this device. The name is also empty if the player has not chosen one.
std::string GetLastPicture();
std::string GetLastName();
/// A name that the player chose while offline, and the reason why the service refused it later. It is stored until
/// TakeRefusedName() returns it.
struct RefusedName {
    std::string Name;
    int ErrorCode = 0;
};
void SaveRefusedName(const RefusedName& refused);
bool IsNameRefused();
std::optional<RefusedName> TakeRefusedName();

/// Copies the stored name and picture to the player's new account, after the service has lost the old account.
platform::Task<void> CopyLastProfile(std::shared_ptr<ProfileImageCache> pictures);

} // namespace client
