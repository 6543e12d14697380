#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

/// Mutes the game during an ad. The destructor restores the sound, however the ad ends.
class AdSilence {
public:
    AdSilence() {
        GameState::IsBeginningAd = true;
        if (ServiceLocator::Sound) ServiceLocator::Sound->Mute();
    }
    AdSilence(const AdSilence&) = delete;
    ~AdSilence() {
        GameState::IsBeginningAd = false;
        if (ServiceLocator::Sound) ServiceLocator::Sound->Unmute();
    }
};

/// Mutes and covers the game while it exists.
class AdCurtain : AdSilence {
public:
    AdCurtain() { WrapErrors(LoadingScreen::Display()); }
    ~AdCurtain() { WrapErrors(LoadingScreen::Hide()); }
};

} // namespace client
