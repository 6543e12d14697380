#pragma once

#include "cosmetics/TileEvents.h"
#include "modes/CurrencyShop.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/ObservedRun.h"
#include "ui/ScreenView.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

class ResourceWidget;

/// The running collection and the player's progress in it. `Find` returns nullopt if no collection is running.
struct RunningCollection {
    game::TileEvent Event;
    game::CollectionEventState State;
    int CurrencyEtid = 0;
    bool IsGacha = false;

    static std::optional<RunningCollection> Find();
    static Run CurrentRun();
    int CostOf(int tileEtid) const;
    int CurrencyBalance() const;
    /// Whether the player owns all tiles of the set. The reward tile is not part of the set.
    bool IsComplete() const;
    /// Returns the share of the set's tiles that the player owns, e.g. "33%".
    std::string ProgressPercentText() const;
    /// Whether the player needs more currency to buy all missing tiles. If the event sells random parts of tiles, the
    /// price is unknown, and the result is true until the set is complete.
    bool NeedsCurrency() const;
    std::string Name() const;
    std::string StatsName() const { return Event.Content->stats_name(); }
    /// Returns the prize wheel that the collection's shop offers in place of a rewarded video. Returns null if the
    /// player gets the plain video, or if no video is available.
    const game::CollectionEventRouletteTuning* Wheel() const;
    CurrencyShop Shop() const;
    /// Shows the time left if the event ends soon; otherwise hides the label.
    void ShowTimeLeft(TimeLeftLabel& label) const;
};
/// Opens the shop that sells the collection's currency, unless the player already has enough of it for all missing
/// tiles.
platform::Task<game::ShopPurchaseResult> DisplayCollectionShop();

/// One tile of the collection. The player buys it whole or collects it in parts.
class CollectionsTileGridItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(int tileEtid);
    /// Called after the player has bought the tile or has started to use it.
    std::function<void()> OnPurchased;

private:
    void OnBuyClicked() { WrapErrors(Buy()); }
    void OnUseClicked() { WrapErrors(Use()); }
    platform::DetachedTask<void> Buy();
    platform::DetachedTask<void> Use();

    platform::Ref<StateSwitch> ButtonSwitch; // states: "buy", "gacha", "use", "using"
    platform::Ref<platform::Image> TileIcon;
    platform::Ref<CurrencyButton> price;
    platform::Ref<platform::Text> NameLabel;
    platform::Ref<ProgressBar> gachaSlider;
    int tileEtid = 0;
    bool isBusy = false;
};

/// The screen of the running collection.
class CollectionsView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    static platform::Task<void> Open();

    void OnShowing(bool back) override;
    void OnShown(bool back) override;
    void OnHidding(bool back) override;

private:
    void Setup();
    /// Updates everything that a purchase may change: the tiles, the progress and the buttons.
    void RenderTop();
    void OnHelpClicked();
    void OnCollectionCurrencyClicked() { WrapErrors(DisplayCollectionShop()); }
    void OnRvClicked();
    void OnBottomPlayClicked();
    void OnPurchaseGachaClicked() { WrapErrors(BuyPart()); }
    void OnClaimClicked() { WrapErrors(Claim()); }
    void OnUseClicked() { WrapErrors(UseReward()); }
    void OnGoToCosmeticInventory();
    platform::DetachedTask<void> BuyPart();
    platform::DetachedTask<void> Claim();
    platform::DetachedTask<void> UseReward();

    platform::Ref<platform::Text> collectionNameLabel, collectionSliderPercentText, playMoreTurnsLabel, rvLabel,
        getMoreCurrencyLabel, gachaPartCostText;
    platform::Ref<ProgressBar> progressSlider;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<client::ResourceWidget> collectionCurrencyResourceWidget;
    platform::Ref<platform::Image> collectionRewardTileIcon, rvIcon;
    platform::Ref<StateSwitch> collectionItemSwitch; // states: "active", "claim", "use", "using"
    platform::Ref<StateSwitch> gachaVariantSwitch;   // states: "gacha", "normal", "claim", "none"
    platform::Ref<platform::Node> rvButton, rvCooldown, shopButton;
    platform::Ref<TimeLeftLabel> rvCooldownTimer;
    platform::Ref<CollectionsTileGridItem> gridCellPrefab;
    std::vector<platform::Ref<CollectionsTileGridItem>> gridCells;
    bool isBusy = false, hasSeenWheel = false;
};

/// Grants and shows the reward tile of a complete set, even if the collection has ended. Returns false if there is no
/// unclaimed reward or it could not be granted.
platform::DetachedTask<bool> ClaimCollectionReward(int eventEtid);

} // namespace client
