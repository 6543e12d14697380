#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Features.h"

namespace client {

/// The result of an attempt to take the next step in the chain of offers.
struct StepResult {
    bool IsTaken = false;
    std::vector<game::Grant> Grants;
    explicit operator bool() const { return IsTaken; }
};

/// Manages a chain of offers, in which each step unlocks the next.
class ProgressiveIapManager : public platform::Object {
public:
    /// Starts listening for purchases. Call this only after the player is loaded.
    void Init();
    /// Whether there is a step that the player can take now.
    static bool IsOpen();
    /// Opens the dialog if it is due, at most every 12 hours. Returns whether it was opened.
    static platform::Task<bool> Remind();
    platform::DetachedTask<StepResult> TakeNextStep(int productEtid);

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
    bool isBusy = false;
};

void RegisterProgressiveOffer(Features& features);

} // namespace client
