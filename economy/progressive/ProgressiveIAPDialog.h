#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One step in a chain of offers, with its rewards and its price. The player can take only the first step shown.
class ProgressiveStep : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const game::ProgressiveIapItem& step, bool isNext);
    /// Shows a check mark on the step, then shrinks the step until it disappears.
    platform::Task<void> PlayTaken();
    void PlayUnlocked();
    /// Returns the id of the product that this step sells; 0 if the step costs no money.
    int Product() const { return productEtid; }

private:
    void OnShowBoxRewardsClicked();

    platform::Ref<platform::Node> button, lock, rvIcon, checkmark, box, boxIcon, firstTimeSection, lockedFree;
    platform::Ref<platform::OpacityGroup> boxContents;
    platform::Tween boxFadeOut;
    platform::Ref<platform::Text> buttonText, firstTimeAmount;
    platform::Ref<PriceLabel> price, lockedPrice;
    std::vector<platform::Ref<ShopBundleSingleItem>> items, boxItems;
    int productEtid = 0;
};

/// Shows the next steps in the chain of offers, and how long the offers remain.
class ProgressiveIAPDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(bool isAutomatic);
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void Render();
    void OnStepClicked() { WrapErrors(ClaimStep()); }
    platform::Task<void> ClaimStep();
    platform::Task<void> PlayClaim(std::vector<game::Grant> given);

    std::vector<platform::Ref<ProgressiveStep>> steps;
    std::vector<platform::Ref<ShopBundleSingleItem>> claimedRewardItems;
    platform::Ref<TimeLeftLabel> timer;
    bool isBusy = false;
};

} // namespace client
