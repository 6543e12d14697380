#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

/// Nothing of the game is to be heard behind an ad; however that ends, its sound comes back.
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

/// While it lives, the game is neither heard nor seen.
class AdCurtain : AdSilence {
public:
    AdCurtain() { WrapErrors(LoadingScreen::Display()); }
    ~AdCurtain() { WrapErrors(LoadingScreen::Hide()); }
};

} // namespace client
