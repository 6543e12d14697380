#pragma once

#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// Shows what the player has just bought, one thing after the other.
class IAPCelebrationDialog : public AnswerDialog<bool> {
public:
    static constexpr const char *Purchase = "UI/Dialogs/IAPCelebrationDialog",
                                *SubscriberRewards = "UI/Dialogs/SubscriberRewardsDialog";
    /// Returns once this dialog is closed, and also the dialogs for tile styles and avatars among the rewards.
    static platform::Task<bool> Display(std::vector<game::Grant> given, bool isSystemDialog = false,
                                        const char* layout = Purchase);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ArrangeInLines();
    platform::Task<void> BeginAnimationSequence();
    void OnCloseClicked() { CloseWith(true); }

    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    std::vector<platform::Ref<RewardCardGrid>> lines; // empty if the layout has only one group
    platform::Ref<platform::OpacityGroup> textObj1, textObj2;
    platform::Ref<platform::Node> clickCatch;
};

} // namespace client
