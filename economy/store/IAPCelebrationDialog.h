#pragma once

#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Shows rewards one after the other, such as those of a purchase.
class IAPCelebrationDialog : public AnswerDialog<bool> {
public:
    static constexpr const char *Purchase = "UI/Dialogs/IAPCelebrationDialog",
                                *SubscriberRewards = "UI/Dialogs/SubscriberRewardsDialog";
    /// Shows the rewards, and then each new cosmetic in a dialog of its own. Completes when all these dialogs are
    /// closed.
    static platform::Task<bool> Display(std::vector<game::Grant> given, bool isSystemDialog = false,
                                        const char* layout = Purchase);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ArrangeInLines();
    platform::Task<void> BeginAnimationSequence();
    void OnCloseClicked() { CloseWith(true); }

    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    // The rows that hold `rewardItems`; empty if the layout has no rows.
    std::vector<platform::Ref<RewardCardGrid>> lines;
    platform::Ref<platform::OpacityGroup> textObj1; // the heading
    platform::Ref<platform::OpacityGroup> textObj2; // the thanks, which appear after the rewards
    platform::Ref<platform::Node> clickCatch;
};

} // namespace client
