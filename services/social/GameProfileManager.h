#pragma once

#include "platform/core/Object.h"
#include "services/social/SocialManager.h"

namespace client {

/// Keeps what other players see of this one up to date.
class GameProfileManager : public platform::Object {
public:
    /// Without force at most once in five minutes. False when it failed, or when nobody is there to be told.
    platform::Task<bool> UpdateProfileMeta(bool force);
    static ClientMeta GetMetaAndLevel();

private:
    std::optional<platform::Seconds> lastSync;
};

} // namespace client
