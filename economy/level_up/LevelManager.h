#pragma once

#include "platform/core/Object.h"

namespace client {

/// Checks the player's levels again when the remote config arrives, since it may lower thresholds or unlock another
/// level track. This happens late enough that all listeners for level-ups are registered.
class LevelManager : public platform::Object {
public:
    /// Call only after the player is loaded.
    void Init();

private:
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&);
};

} // namespace client
