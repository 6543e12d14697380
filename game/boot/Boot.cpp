#include "game/boot/Boot.h"

#include "game/boot/AccountDeletedDialog.h"
#include "game/boot/LoadingScreenBackdropImageScroller.h"
#include "game/boot/MainLoadingScreen.h"
#include "game/boot/OfflinePlay.h"
#include "game/boot/PanicPopup.h"
#include "game/boot/SignInAgainDialog.h"
#include "game/boot/TwoGamesDialog.h"
#include "game/MainGame.h"
#include "state/FeatureHooks.h"

namespace client {

void RegisterBoot(Features& features) {
    features.Widget<LoadingScreenBackdropImageScroller>();
    RegisterOfflinePlay(features);
    RegisterGameChoice(features);
    features.Layout<AccountDeletedDialog>("UI/Dialogs/AccountDeletedDialog");
    features.Layout<MainGame>("UI/Boot/MainGame");
    features.Layout<MainLoadingScreen>("UI/Boot/MainLoadingScreen");
    features.Layout<PanicPopup>("UI/Boot/PanicPopup");
    features.Layout<SignInAgainDialog>("UI/Dialogs/SignInAgainDialog");
    features.At(LifecycleEvent::Suspend, [] { game::FeatureHooks::UpdateProfileMeta(); });
}

} // namespace client
