#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "economy/due_rewards/DueRewards.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Celebrates a new level. Closing the dialog, at any point, grants the rewards.
class LevelUpDialog : public AnswerDialog<bool> {
public:
    /// Returns a level track with an unseen level-up, if possible one with rewards.
    static std::optional<int> HasUnseenLevelUp(const game::Player& player);
    /// Returns the unseen level-up as a due reward.
    static std::vector<DueReward> FindDue();
    /// Opens the dialog if there is an unseen level-up; returns whether there was one.
    static bool CheckAndPopLevelUp();
    /// Returns once the dialog is closed; false at once if there is nothing to show or it is open already.
    static platform::Task<bool> Display(int levelConfigEtid);

    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void ShowPlayer();
    void OnCloseClicked() { Close(); }
    void OnTapToOpen();
    platform::Task<void> ShowProgressBarTransition();
    platform::Task<void> OpenTransition();

    platform::Ref<platform::Node> avatar, HeaderContainer;
    platform::Ref<platform::Text> levelText;
    platform::Ref<ProgressBar> xpBar;
    platform::Ref<platform::OpacityGroup> XpProgressContainer, TapToOpenContainer, RewardsContainer;
    std::vector<platform::Ref<ChestOpenedRewardItem>> RewardItems;
};

} // namespace client
