#pragma once

#include "platform/core/Object.h"

namespace client {

/// Rechecks the current player's levels when the remote config arrives: thresholds may have fallen, and an experiment
/// may unlock another track. By then all listeners for level-ups are registered.
class LevelManager : public platform::Object {
public:
    /// Requires a loaded player.
    void Init();

private:
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&);
};

} // namespace client
