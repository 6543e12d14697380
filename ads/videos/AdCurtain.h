#pragma once

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

/// Nothing of the game is to be seen or heard behind an ad; however that ends, everything comes back.
class AdCurtain {
public:
    AdCurtain() {
        GameState::IsBeginningAd = true;
        if (ServiceLocator::Sound) ServiceLocator::Sound->Mute();
        WrapErrors(LoadingScreen::Display());
    }
    AdCurtain(const AdCurtain&) = delete;
    ~AdCurtain() {
        GameState::IsBeginningAd = false;
        if (ServiceLocator::Sound) ServiceLocator::Sound->Unmute();
        WrapErrors(LoadingScreen::Hide());
    }
};

} // namespace client
