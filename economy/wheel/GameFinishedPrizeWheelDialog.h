#pragma once

#include "economy/wheel/PrizeWheel.h"
#include "ui/BaseDialog.h"

namespace client {

/// A wheel after a match: one spin for an ad. Its prizes come in a fixed order, thirteen for each player.
class GameFinishedPrizeWheelDialog : public AnswerDialog<bool> {
public:
    static bool ShouldShow();
    /// Ends when the dialog is closed. Whether the player has spun. Under an experiment he meets an infinite wheel.
    static platform::Task<bool> DisplayGameFinished();

    void Close() override;

    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnRvSpinClicked() { WrapErrors(BeginSpinThisWheel()); }
    platform::Task<void> BeginSpinThisWheel();
    /// An ad, then the prize in the moment in which that has paid for it.
    static platform::Errand<bool> ShowAd(game::Grant prize);

    platform::Ref<PrizeWheel> prizeWheel;
    platform::Ref<platform::Node> spinButton;
    bool isBusy = false;
};

} // namespace client
