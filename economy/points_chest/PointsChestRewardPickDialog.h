#pragma once

#include "economy/prize_card/PrizeCard.h"
#include "ui/BaseDialog.h"

namespace client {

/// The opened points chest, in which the player turns over one card for each pick.
class PointsChestRewardPickDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and completes when it is closed. The result is always true.
    static platform::Task<bool> Display();
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ShowPicksLeft();
    void OnOpenClicked() { WrapErrors(DealCards()); }
    platform::Task<void> DealCards();
    platform::Task<void> Pick(int index);

    platform::Ref<StateSwitch> stateSwitch; // states: "initial", "pick", "done"
    platform::Ref<platform::Image> chestImage;
    platform::Ref<platform::Text> pickAmountText;
    std::vector<platform::Ref<PrizeCard>> cards;
    std::vector<platform::Ref<platform::Image>> rays; // one behind each card, visible once the card is turned over
    bool isDealing = false;
};

} // namespace client
