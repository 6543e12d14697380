#pragma once

#include "services/social/ProfileImageCache.h"

namespace client {

// How the player was called and how he looked when the service was there last. A start without it shows that.

void KeepProfile(const PlayerProfile& me);
// Empty for somebody who was never there, and the name also for who has not chosen one.
std::string GetLastPicture();
std::string GetLastName();
/// A name that he chose without a connection, and why the service does not give it to him. Kept until he reads that.
struct RefusedName {
    std::string Name;
    int ErrorCode = 0;
};
void KeepRefusedName(const RefusedName& refused);
bool IsNameRefused();
std::optional<RefusedName> TakeRefusedName();

/// He has a new account, since the service has lost his own: it gets his name and his picture.
platform::Task<void> BringProfileAlong(std::shared_ptr<ProfileImageCache> pictures);

} // namespace client
