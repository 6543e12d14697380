#pragma once

#include "economy/prize_card/PrizeCard.h"
#include "ui/BaseDialog.h"

namespace client {

/// The points chest is open: the player turns over as many of its cards as he has picks. Each reward is his at once.
/// Whoever closes it earlier finds his cards again.
class PointsChestRewardPickDialog : public AnswerDialog<bool> {
public:
    /// Ends once it is closed.
    static platform::Task<bool> Display();
    void Close() override;
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void ShowPicksLeft();
    void OnOpenClicked() { WrapErrors(DealCards()); }
    platform::Task<void> DealCards();
    platform::Task<void> Pick(int index);

    platform::Ref<StateSwitch> stateSwitch; // initial, pick, done
    platform::Ref<platform::Image> chestImage;
    platform::Ref<platform::Text> pickAmountText;
    std::vector<platform::Ref<PrizeCard>> cards;
    std::vector<platform::Ref<platform::Image>> rays; // one behind each card, seen once it was turned over
    bool isDealing = false;
};

} // namespace client
