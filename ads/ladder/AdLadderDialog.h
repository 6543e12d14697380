#pragma once

#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Claims the next step and returns the granted rewards. Shows a video first, unless the step is free.
platform::DetachedTask<std::vector<game::Grant>> ClaimLadderStep(int ladderEtid, bool isGift);

/// One step of the ladder: already claimed, the next one to claim, or still locked.
class AdLadderCell : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Show(int tier, const game::AdLadderTier& rewards, int currentTier);

private:
    void OnWatchAdClicked();

    std::vector<platform::Ref<platform::Text>> Ranklabels;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
    platform::Ref<platform::Node> LockedBackground, GrantedBackground, ActiveBackground;
    platform::Ref<StateSwitch> CostSwitch;
};

/// Shows an ad ladder. `ListLayout` lists all steps, and `GiftLayout` shows one gift at a time.
class AdLadderDialog : public AnswerDialog<bool> {
public:
    static constexpr const char *ListLayout = "UI/Dialogs/AdLadderDialog",
                                *GiftLayout = "UI/Dialogs/ShopAdLadderDialog";
    /// Returns whether the player has watched a video.
    static platform::Task<bool> Display(int ladderEtid, const char* layout = ListLayout, bool isSystemDialog = false);
    static void Describe(platform::Description& d);

    /// Claims the next step. Shows a video first, unless the step is free.
    void OnTapButton() { WrapErrors(ClaimStep()); }
    void Close() override;

private:
    void Show() override;
    void Render();
    void RenderGift(const game::AdLadderComponent& ladder, int tier);
    bool IsGift() const { return BaseParameters().AssetName == GiftLayout; }
    platform::DetachedTask<void> ClaimStep();

    std::vector<platform::Ref<AdLadderCell>> cells;
    platform::Ref<TimeLeftLabel> TimerLabel;
    platform::Ref<platform::Text> periodLabel;
    // --- Only in the layout `GiftLayout`
    platform::Ref<platform::Node> ButtonContainer, RewardsContainer, TeaserContainer;
    platform::Ref<platform::Text> title;
    platform::Ref<StateSwitch> GiftSwitch, CostSwitch;
    platform::Ref<ProgressBar> LadderProgress;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards, FinalTierRewardTeasers;
    /// Rewards and marks on the progress bar, one of each for every step.
    std::vector<platform::Ref<platform::Node>> BarRewards, BarTicks;
};

} // namespace client
