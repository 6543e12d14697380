#pragma once

#include "platform/core/Object.h"
#include "services/social/SocialManager.h"

namespace client {

/// Uploads the player's profile data, which other players see.
class GameProfileManager : public platform::Object {
public:
    /// Uploads the profile data. Without `force`, skips the upload if the last one was less than five minutes ago, and
    /// returns true. Returns false if an upload has failed or the game is offline.
    platform::Task<bool> UpdateProfileMeta(bool force);
    static ClientMeta GetMetaAndLevel();

private:
    std::optional<platform::Seconds> lastSync;
};

} // namespace client
