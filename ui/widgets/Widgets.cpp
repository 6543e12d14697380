#include "ui/widgets/Widgets.h"

#include "ui/AdBar.h"
#include "ui/clues/ClueCell.h"
#include "ui/widgets/AmountWidgets.h"
#include "ui/widgets/AnimatedTextLabel.h"
#include "ui/widgets/AnimatorEvent.h"
#include "ui/widgets/AssetInstantiate.h"
#include "ui/widgets/Bouncer.h"
#include "ui/widgets/ButtonTextContrast.h"
#include "ui/widgets/CanvasGroupInheritor.h"
#include "ui/widgets/Carousel.h"
#include "ui/widgets/CarouselDot.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/CheerOverlay.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/DeviceCameraWidget.h"
#include "ui/widgets/Doober.h"
#include "ui/widgets/ErrorBanner.h"
#include "ui/widgets/ExperimentStateSwitch.h"
#include "ui/widgets/FitParentScaler.h"
#include "ui/widgets/FlyingGift.h"
#include "ui/widgets/FlyUpText.h"
#include "ui/widgets/FoldOut.h"
#include "ui/widgets/GameButton.h"
#include "ui/widgets/HamburgerSettingsWindow.h"
#include "ui/widgets/Jiggler.h"
#include "ui/widgets/LinkOpener.h"
#include "ui/widgets/ListHeader.h"
#include "ui/widgets/NewBadgeWidget.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/RawImageS3.h"
#include "ui/widgets/RectTransformSwitch.h"
#include "ui/widgets/ResourceWidget.h"
#include "ui/widgets/RewardedVideoButtonToggle.h"
#include "ui/widgets/RewardLineItem.h"
#include "ui/widgets/RotateComponent.h"
#include "ui/widgets/RubberBanner.h"
#include "ui/widgets/SettingsButton.h"
#include "ui/widgets/ShakeableUI.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/SkewedImage.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TallScreen.h"
#include "ui/widgets/TextLabel.h"
#include "ui/widgets/TextLabelLocalizer.h"
#include "ui/widgets/TextLabelUnlockSetter.h"
#include "ui/widgets/TimeLeftLabel.h"
#include "ui/widgets/ToggleGrayscale.h"
#include "ui/widgets/Tooltip.h"
#include "ui/widgets/WordTiles.h"

namespace client {

void RegisterWidgets(Features& features) {
    // These replace the engine's own components of the same names in layouts.
    platform::RegisterComponent<TextLabel>("Text");
    platform::RegisterComponent<GameButton>("Button");
    AddLocalizedTextsToLayouts();

    features.Widget<AdSensitiveUI>();
    features.Widget<AnimatedTextLabel>();
    features.Widget<AnimatorEvent>();
    features.Widget<AssetInstantiate>();
    features.Widget<Bouncer>();
    features.Widget<CanvasGroupInheritor>();
    features.Widget<Carousel>();
    features.Widget<CarouselDot>();
    features.Widget<CarouselScroller>();
    features.Widget<CarouselScrollerItem>();
    features.Widget<ClueCell>();
    features.Widget<CoinAmountWidget>();
    features.Widget<CheerOverlay>();
    features.Widget<CurrencyButton>();
    features.Widget<DeviceCameraWidget>();
    features.Widget<Doober>();
    features.Widget<ErrorBanner>();
    features.Widget<ExperimentStateSwitch>();
    features.Widget<FitParentScaler>();
    features.Widget<FlyingGift>();
    features.Widget<FlyUpText>();
    features.Widget<FoldOut>();
    features.Widget<GameButton>();
    features.Widget<GemAmountWidget>();
    features.Widget<HamburgerSettingsWindow>();
    features.Widget<Jiggler>();
    features.Widget<LinkOpener>();
    features.Widget<ListHeader>();
    features.Widget<NewBadgeWidget>();
    features.Widget<ButtonTextContrast>();
    features.Widget<ProgressBar>();
    features.Widget<QuibbletsHintIcon>();
    features.Widget<RawImageS3>();
    features.Widget<RectTransformSwitch>();
    features.Widget<ResourceWidget>();
    features.Widget<RewardedVideoButtonToggle>();
    features.Widget<RewardLineItem>();
    features.Widget<RotateComponent>();
    features.Widget<RubberBanner>();
    features.Widget<SettingsButton>();
    features.Widget<ShakeableUI>();
    features.Widget<ShopBundleSingleItem>();
    features.Widget<RewardCardGrid>();
    features.Widget<SkewedImage>();
    features.Widget<StateSwitch>();
    features.Widget<SuppressAdBar>();
    features.Widget<TallScreen>();
    features.Widget<TextLabel>();
    features.Widget<TextLabelLocalizer>();
    features.Widget<TextLabelUnlockSetter>();
    features.Widget<TimeLeftLabel>();
    features.Widget<ToggleGrayscale>();
    features.Widget<Tooltip>();
    features.Widget<WordTiles>();

    features.Layout<Doober>(Doober::DefaultAsset);
    features.Layout<FlyUpText>("UI/Widgets/GenericFlyUp");
    features.Layout<FlyUpText>("UI/Widgets/ResourceFlyup");
    features.Layout<FlyingGift>("UI/FlyingGift");
}

} // namespace client
