#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "economy/due_rewards/DueRewards.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Tells the player that he has reached a level. Closing it, at whatever point, gives him the rewards.
class LevelUpDialog : public AnswerDialog<bool> {
public:
    /// The level track with news for the player.
    static std::optional<int> HasUnseenLevelUp(const game::Player& player);
    /// The news as a reward that waits at home, where it may come together with others.
    static std::vector<DueReward> FindDue();
    /// Shows the news, if there are any. Whether there were.
    static bool CheckAndPopLevelUp();
    /// Ends when the dialog is closed, or at once with false when there is nothing to show or it is open already.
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
