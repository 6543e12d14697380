#pragma once

#include "economy/store/PriceLabel.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/scene/Canvas.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The season's pass for money, with what it would bring at once. It has two looks: for who asks, and as a reminder.
class RewardPassPurchaseDialog : public AnswerDialog<PurchaseResult> {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPurchaseClicked() { WrapErrors(Buy()); }
    platform::Errand<void> Buy();

    platform::Ref<PriceLabel> priceText;
    platform::Ref<TimeLeftLabel> timeLeft; // a pass that is bought late pays for few tiers
    platform::Ref<platform::Text> nextSeasonText;
    platform::Ref<platform::Node> rewardListContainer;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItemTemplate;
    bool isBusy = false;
};

/// The one that is for sale to this player; 0 when there is none.
int FindPassProduct();
/// Whoever buys it gets at once what his tiers pay with it.
platform::Errand<void> OfferRewardPass();
/// Offers the pass after every fourth reward that he has fetched without it. For players of an experiment.
platform::Errand<void> RemindOfRewardPass();

/// How the pass goes, and how long this season runs.
class RewardPassHelpDialog : public HowToPlayDialog {
public:
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<TimeLeftLabel> eventTimeLabel;
};

/// The player has the pass now: for a moment the whole screen says so.
class RewardPassCelebrationSplash : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);
    /// All that the season's pass can bring.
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

/// The season is over: what it still owes, and when the next one comes.
class RewardPassEventOverDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnClaimClicked() { WrapErrors(Claim()); }
    platform::Errand<void> Claim();

    platform::Ref<StateSwitch> stateSwitch; // "claim", "continue"
    platform::Ref<platform::Text> nothingText;
    platform::Ref<TimeLeftLabel> eventTimeLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItemTemplate;
    bool isBusy = false;
};

} // namespace client
