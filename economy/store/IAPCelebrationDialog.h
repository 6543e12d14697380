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
    /// Ends once it is closed, and once each tile style and avatar among the rewards has been shown by itself.
    static platform::Task<bool> Display(std::vector<game::Grant> given, bool isSystemDialog = false,
                                        const char* layout = Purchase);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ArrangeInLines();
    platform::Task<void> BeginAnimationSequence();
    void OnCloseClicked() { CloseWith(true); }

    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    std::vector<platform::Ref<RewardCardGrid>> lines; // none where all stand together
    platform::Ref<platform::OpacityGroup> textObj1, textObj2;
    platform::Ref<platform::Node> clickCatch;
};

} // namespace client
