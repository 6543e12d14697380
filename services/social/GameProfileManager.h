#pragma once

#include "platform/core/Object.h"
#include "services/social/SocialManager.h"

namespace client {

/// Uploads the player's profile data, which other players see.
class GameProfileManager : public platform::Object {
public:
    /// Without `force`, uploads the profile data at most once in five minutes.
    platform::Task<bool> UpdateProfileMeta(bool force);
    static ClientMeta GetMetaAndLevel();

private:
    std::optional<platform::Seconds> lastSync;
};

} // namespace client
