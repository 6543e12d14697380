#pragma once

#include "platform/core/Object.h"

namespace client {

/// Keeps the current player's levels in step with the content: thresholds may have fallen since he gained his
/// experience, and an experiment may unlock another track. That is asked when the variants are known, which is once
/// all have begun that want to hear of a new level.
class LevelManager : public platform::Object {
public:
    /// Once the player is known.
    void Init();

private:
    void OnRemoteConfigUpdated(const game::RemoteConfigUpdatedViewEvent&);
};

} // namespace client
