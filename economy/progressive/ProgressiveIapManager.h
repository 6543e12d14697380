#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Features.h"

namespace client {

/// The result of taking a step.
struct StepResult {
    bool IsTaken = false;
    std::vector<game::Grant> Grants;
    explicit operator bool() const { return IsTaken; }
};

/// Advances the chain after any purchase that covers its next step, wherever it was made, even if the store delivers it
/// after a restart.
class ProgressiveIapManager : public platform::Object {
public:
    /// Requires a loaded player.
    void Init();
    /// Whether there is a step to take now.
    static bool IsOpen();
    /// Opens the offer automatically, at most twice a day.
    static platform::Task<bool> Remind();
    /// Takes the next step: for free, for a video, or by buying `productEtid`.
    platform::DetachedTask<StepResult> TakeNextStep(int productEtid);

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
    bool isBusy = false;
};

void RegisterProgressiveOffer(Features& features);

} // namespace client
