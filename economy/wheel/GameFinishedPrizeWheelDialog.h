#pragma once

#include "economy/wheel/PrizeWheel.h"
#include "ui/BaseDialog.h"

namespace client {

/// A prize wheel after a match, with one spin for watching an ad. Each player sees it at most thirteen times. The
/// prizes come in a fixed order.
class GameFinishedPrizeWheelDialog : public AnswerDialog<bool> {
public:
    static bool ShouldShow();
    /// Opens the wheel, and completes when it is closed. Returns whether the player has spun the wheel. In an
    /// experiment, opens a wheel with unlimited spins instead.
    static platform::Task<bool> DisplayGameFinished();

    void Close() override;

    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnRvSpinClicked() { WrapErrors(BeginSpinThisWheel()); }
    platform::Task<void> BeginSpinThisWheel();
    /// Shows an ad and grants the prize for it. Returns false, and grants nothing, if the ad was not shown or was
    /// closed early.
    static platform::DetachedTask<bool> ShowAd(game::Grant prize);

    platform::Ref<PrizeWheel> prizeWheel;
    platform::Ref<platform::Node> spinButton;
    bool isBusy = false;
};

} // namespace client
