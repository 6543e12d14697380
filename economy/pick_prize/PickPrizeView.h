#pragma once

#include "economy/pick_prize/PickPrizeManager.h"
#include "economy/prize_card/PrizeCard.h"
#include "platform/widgets/RecyclingList.h"
#include "ui/ScreenView.h"

namespace client {

/// A step of the ladder of stages.
class PickPrizeStageItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d);
    void RefreshCellView() override;

private:
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Node> currentMark;
    platform::Ref<platform::Text> numberText;
};

/// Pick a prize: the ladder of stages, the cards of this one, and what was won so far. The player's record says where
/// he stands, so he may leave in the middle and go on later.
class PickPrizeView : public ScreenView, public platform::ListDataSource {
public:
    static constexpr const char* ScreenId = "PickPrize";
    static void Describe(platform::Description& d);

    void OnShowing(bool back) override;
    bool IsProcessingInput() const override { return isBusy; }
    bool OnEscapePressed() override;

private:
    // --- The ladder
    int GetNumberOfCells(platform::RecyclingList&) override;
    float GetCellViewSize(platform::RecyclingList&, int) override { return stageItemSize; }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;
    void ScrollToStage(platform::Seconds length);

    void Setup();
    void DealCards();
    /// From 1; 0 when none is ahead.
    static int NextJackpotStage();

    /// What the player meets when he comes: a game to begin, or one that he has lost.
    platform::Task<void> Land();
    platform::Task<void> Pick(int index);
    platform::Task<void> TurnCards(int picked, PickPrizeManager::Faces faces);
    /// Whether he goes on.
    platform::Task<bool> AskToContinue();
    platform::Task<void> AskToLeave();
    platform::Task<void> Leave();
    void OnExitClicked();
    void OnHelpClicked();

    platform::Ref<platform::RecyclingList> stageItemScroller;
    platform::Ref<PickPrizeStageItem> stageItemTemplate;
    float stageItemSize = 0;
    platform::Ref<StateSwitch> jackpotStateSwitch;
    platform::Ref<platform::Text> nextJackpotLabel;
    platform::Ref<PrizeCard> cardItemTemplate;
    std::vector<platform::Ref<PrizeCard>> cards;
    platform::Ref<platform::Node> rewardContainer, collectButton, backButton;
    std::vector<platform::Ref<ShopBundleSingleItem>> rewardItems;
    bool isBusy = false;
};

} // namespace client
