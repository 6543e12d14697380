#include "ui/UI.h"

#include "app/GameState.h"
#include "platform/devices/Devices.h"
#include "platform/devices/MessageHub.h"
#include "ui/AnimatorPlayComponent.h"
#include "ui/BackgroundBlur.h"
#include "ui/CoverImage.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/dialogs/ConfirmSpendDialog.h"
#include "ui/dialogs/FullScreenKeyboardDialog.h"
#include "ui/dialogs/KeepStreakDialog.h"
#include "ui/dialogs/ShareDialog.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/HighlightableElements.h"
#include "ui/lists/ScrollingGridView.h"
#include "ui/lists/ScrollingListView.h"
#include "ui/lists/ScrollRectExtended.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/loading/LoadingSpinner.h"
#include "ui/Payment.h"
#include "ui/places/NewsBadge.h"
#include "ui/Reminders.h"
#include "ui/SceneBindings.h"
#include "ui/tabs/LeagueTabContent.h"
#include "ui/tabs/RewardPassTabContent.h"
#include "ui/tabs/ShopTabButton.h"
#include "ui/tabs/TabContainer.h"
#include "ui/tabs/TabOrderController.h"
#include "ui/widgets/AvatarFrameWidget.h"
#include "ui/widgets/Widgets.h"

namespace client {

void RegisterUI(Features& features) {
    RegisterWidgets(features);
    platform::Devices::Get().messages.CreateNotificationChannel("default", "Default", "All Notifications");
    features.At(LifecycleEvent::Suspend, [] { LocalNotifManager::Get().DoFullSchedule(); });
    features.At(LifecycleEvent::Resume, [] { LocalNotifManager::Get().CancelPendingAndOutdated(); });
    features.AtSessionStart([](bool) -> platform::Task<void> {
        // The player is back, so this cancels notifications that are not due yet, and removes outdated ones.
        LocalNotifManager::Get().CancelPendingAndOutdated();
        IgnoreTapsAfterSpending(*GameState::Player);
        co_return;
    });
    features.Widget<AnimatorPlayComponent>();
    features.Widget<AutoToggleHack>();
    features.Widget<BaseHomeTabContent>();
    features.Widget<CoverImage>();
    features.Widget<GridRowItem>();
    features.Widget<LeagueTabContent>();
    features.Widget<LoadingSpinner>();
    features.Widget<NewsBadge>();
    features.Widget<RewardPassTabContent>();
    features.Widget<ScrollingGridView>();
    features.Widget<ScrollingListMultiView>();
    features.Widget<ScrollingListView>();
    features.Widget<ScrollRectExtended>();
    features.Widget<ShopTabButton>();
    features.Widget<TabButton>();
    features.Widget<TabContainer>();
    features.Widget<TabContent>();
    features.Widget<TabOrderController>();
    features.Widget<TranslucentPanel>();
    features.Widget<UXHighlightableElement>();

    features.Layout<SceneBindings>("Main");
    features.Layout<LoadingScreen>(LoadingScreen::Asset);
    features.Layout<AvatarFrameWidget>("UI/Cosmetics/Avatars/_Frame");
    features.Layout<AlertDialog>("UI/Dialogs/AlertDialog");
    features.Layout<ConfirmDialog>("UI/Dialogs/ConfirmDialog");
    features.Layout<ConfirmSpendDialog>("UI/Dialogs/ConfirmSpendDialog");
    features.Layout<FullScreenKeyboardDialog>("UI/Dialogs/FullScreenKeyboardDialog");
    features.Layout<KeepStreakDialog>("UI/Dialogs/KeepStreakDialog");
    features.Layout<ShareDialog>("UI/Dialogs/ShareDialog");
    features.Layout<SingleRewardCelebrationDialog>("UI/Dialogs/SingleRewardCelebrationDialog");
}

} // namespace client
