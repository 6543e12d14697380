#pragma once

#include "platform/core/Object.h"

namespace client {

/// Checks the player's levels again when the remote config arrives, since it may lower thresholds or unlock another
/// level track.
class LevelManager : public platform::Object {
public:
    /// Registers for changes of the remote config. Does nothing if `ServiceLocator::ViewEvents` does not exist.
    void Init();

private:
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&);
};

} // namespace client
