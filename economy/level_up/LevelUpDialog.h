#pragma once

#include "economy/chest_opened/ChestOpenedRewardItem.h"
#include "economy/due_rewards/DueRewards.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Celebrates a new level. The rewards are granted when the dialog closes, even if its animation has not finished.
class LevelUpDialog : public AnswerDialog<bool> {
public:
    /// Returns the entity template id of a track on which the player has reached a level without seeing the
    /// celebration; none if there is no such track.
    static std::optional<int> HasUnseenLevelUp(const game::Player& player);
    /// Returns the reward for a level-up that the player has not seen yet. Empty if there is none.
    static std::vector<DueReward> FindDue();
    /// Shows a level-up that the player has not seen yet. Returns whether there is one. A level-up without rewards
    /// counts, although no dialog opens for it.
    static bool CheckAndPopLevelUp();
    /// Shows the rewards of a level-up, and returns true when the dialog is closed. Returns false immediately if there
    /// are no rewards to show, or if the dialog is already open.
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
