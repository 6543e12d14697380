#pragma once

#include "platform/core/Object.h"
#include "services/social/SocialManager.h"

namespace client {

/// Keeps the profile data that other players see up to date.
class GameProfileManager : public platform::Object {
public:
    /// Sends the profile data, without `force` at most once in five minutes. Returns false if it failed or the game is
    /// offline.
    platform::Task<bool> UpdateProfileMeta(bool force);
    static ClientMeta GetMetaAndLevel();

private:
    std::optional<platform::Seconds> lastSync;
};

} // namespace client
