#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Features.h"

namespace client {

/// The result of an attempt to take a step.
struct StepResult {
    bool IsTaken = false;
    std::vector<game::Grant> Grants;
    explicit operator bool() const { return IsTaken; }
};

/// Advances the chain when the player buys a product that contains at least the next step's rewards. It does not matter
/// on which screen the purchase was made, or whether the store delivers it only after a restart.
class ProgressiveIapManager : public platform::Object {
public:
    /// Call only after the player is loaded.
    void Init();
    /// Whether there is a step that the player can take now.
    static bool IsOpen();
    /// Opens the dialog automatically, at most every 12 hours. Returns whether it did.
    static platform::Task<bool> Remind();
    /// Takes the next step. It is free, costs a video, or is the purchase of `productEtid`.
    platform::DetachedTask<StepResult> TakeNextStep(int productEtid);

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
    bool isBusy = false;
};

void RegisterProgressiveOffer(Features& features);

} // namespace client
