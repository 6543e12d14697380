#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

/// Mutes the game during an ad. The destructor restores the sound, however the ad ends.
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

/// Mutes and covers the game while it exists.
class AdCoverScope : AdMuteScope {
public:
    AdCoverScope() { WrapErrors(LoadingScreen::Display()); }
    ~AdCoverScope() { WrapErrors(LoadingScreen::Hide()); }
};

} // namespace client
