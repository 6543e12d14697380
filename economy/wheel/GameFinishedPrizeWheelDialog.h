#pragma once

#include "economy/wheel/PrizeWheel.h"
#include "ui/BaseDialog.h"

namespace client {

/// A wheel after a match, with one spin for an ad. Each player sees it thirteen times at most; the order of the prizes
/// is fixed.
class GameFinishedPrizeWheelDialog : public AnswerDialog<bool> {
public:
    static bool ShouldShow();
    /// Returns whether the player has spun, once the dialog is closed. Under an experiment it opens an infinite wheel.
    static platform::Task<bool> DisplayGameFinished();

    void Close() override;

    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnRvSpinClicked() { WrapErrors(BeginSpinThisWheel()); }
    platform::Task<void> BeginSpinThisWheel();
    /// Shows an ad, which grants the prize when it completes.
    static platform::DetachedTask<bool> ShowAd(game::Grant prize);

    platform::Ref<PrizeWheel> prizeWheel;
    platform::Ref<platform::Node> spinButton;
    bool isBusy = false;
};

} // namespace client
