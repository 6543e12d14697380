#pragma once

#include "services/social/ProfileImageCache.h"

namespace client {

// How the player was called and how he looked when the service was there last. A start without it shows that.

void KeepProfile(const PlayerProfile& me);
/// Empty for somebody who was never there.
std::string GetLastPicture();
/// He has a new account, since the service has lost his own: it gets his name and his picture.
platform::Task<void> BringProfileAlong(std::shared_ptr<ProfileImageCache> pictures);

} // namespace client
