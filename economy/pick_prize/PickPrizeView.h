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

/// The screen of a game in which the player picks cards to win prizes. The player may leave the screen and continue the
/// game later.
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
    /// Returns the number of the next stage with a jackpot, from 1; 0 if there is none left.
    static int NextJackpotStage();

    /// Opens the dialog for the game's current state: before a game, after a loss, or after the last stage. Does
    /// nothing in the middle of a game.
    platform::Task<void> OpenDialogForState();
    platform::Task<void> Pick(int index);
    platform::Task<void> TurnCards(int picked, PickPrizeManager::Faces faces);
    /// Offers to repeat the lost stage, and leaves the game if the player declines. Returns whether the player
    /// continues.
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
