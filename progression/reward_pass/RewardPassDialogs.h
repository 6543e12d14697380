#pragma once

#include "economy/store/PriceLabel.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/scene/Canvas.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class RewardPassPurchaseDialog : public AnswerDialog<PurchaseResult> {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPurchaseClicked() { WrapErrors(Buy()); }
    platform::DetachedTask<void> Buy();

    platform::Ref<PriceLabel> priceText;
    platform::Ref<TimeLeftLabel> timeLeft; // time left in the season
    platform::Ref<platform::Text> nextSeasonText;
    platform::Ref<platform::Node> rewardListContainer;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItemTemplate;
    bool isBusy = false;
};

/// Returns the entity template id of the pass product for this player; 0 for none.
int FindPassProduct();
/// Offers the pass. The purchase includes the premium rewards of all tiers reached so far.
platform::DetachedTask<void> OfferRewardPass();
/// Offers the pass after every fourth free reward, but only to players in an experiment. Called after each claimed
/// reward.
platform::DetachedTask<void> RemindOfRewardPass();

/// Explains the pass, and shows the remaining time of the season.
class RewardPassHelpDialog : public HowToPlayDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<TimeLeftLabel> eventTimeLabel;
};

/// Celebrates the purchase of the pass. Covers the whole screen for a moment.
class RewardPassCelebrationSplash : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    /// Shows all premium rewards of the season.
    void ShowRewards();

private:
    void Show() override { WrapErrors(Play()); }
    void OnTapped() { tapped.Resolve(); }
    platform::Task<void> Play();

    platform::Ref<platform::OpacityGroup> Container;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewards;
    int HoldDelayMS = 3000;
    platform::Promise<void> tapped;
};

/// Opens when a season is over. Shows the rewards that can still be claimed, and when the next season starts.
class RewardPassEventOverDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnClaimClicked() { WrapErrors(Claim()); }
    platform::DetachedTask<void> Claim();

    platform::Ref<StateSwitch> stateSwitch; // states: "claim", "continue"
    platform::Ref<platform::Text> nothingText;
    platform::Ref<TimeLeftLabel> eventTimeLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItemTemplate;
    bool isBusy = false;
};

} // namespace client
