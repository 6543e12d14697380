#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

/// Mutes the game and sets `GameState::IsBeginningAd` as long as this object exists. The destructor restores both, even
/// if the ad fails.
class AdMuteScope {
public:
    AdMuteScope() {
        GameState::IsBeginningAd = true;
        if (ServiceLocator::Sound) ServiceLocator::Sound->Mute();
    }
    AdMuteScope(const AdMuteScope&) = delete;
    ~AdMuteScope() {
        GameState::IsBeginningAd = false;
        if (ServiceLocator::Sound) ServiceLocator::Sound->Unmute();
    }
};

/// Mutes and covers the game as long as this object exists.
class AdCoverScope : AdMuteScope {
public:
    AdCoverScope() { WrapErrors(LoadingScreen::Display()); }
    ~AdCoverScope() { WrapErrors(LoadingScreen::Hide()); }
};

} // namespace client
