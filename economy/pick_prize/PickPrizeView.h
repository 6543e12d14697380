#pragma once

#include "economy/pick_prize/PickPrizeManager.h"
#include "economy/prize_card/PrizeCard.h"
#include "platform/widgets/RecyclingList.h"
#include "ui/ScreenView.h"

namespace client {

/// One stage in the list of stages.
class PickPrizeStageItem : public platform::ListCell {
public:
    static void Describe(platform::Description& d);
    void RefreshCellView() override;

private:
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<platform::Node> currentMark;
    platform::Ref<platform::Text> numberText;
};

/// The game's screen: the list of stages, the cards of the current stage, and the prizes so far. The state is in the
/// player's record, so the player may leave and continue later.
class PickPrizeView : public ScreenView, public platform::ListDataSource {
public:
    static constexpr const char* ScreenId = "PickPrize";
    static void Describe(platform::Description& d);

    void OnShowing(bool back) override;
    bool IsProcessingInput() const override { return isBusy; }
    bool OnEscapePressed() override;

private:
    // --- The list of stages
    int GetNumberOfCells(platform::RecyclingList&) override;
    float GetCellViewSize(platform::RecyclingList&, int) override { return stageItemSize; }
    platform::ListCell* GetCellView(platform::RecyclingList& list, int dataIndex, int cellIndex) override;
    void ScrollToStage(platform::Seconds length);

    void Setup();
    void DealCards();
    /// Returns the stage, from 1; 0 if no jackpot is left.
    static int NextJackpotStage();

    /// Opens the dialog that the game's state requires: before a game, after a loss, or at the end.
    platform::Task<void> OpenDialogForState();
    platform::Task<void> Pick(int index);
    platform::Task<void> TurnCards(int picked, PickPrizeManager::Faces faces);
    /// Returns whether the player continues.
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
