#pragma once

#include "platform/core/Task.h"
#include "state/LivePlayer.h"
#include "ui/Features.h"

namespace client {

/// What a step of the chain has given.
struct TakenStep {
    bool IsTaken = false;
    std::vector<game::Grant> Given;
    explicit operator bool() const { return IsTaken; }
};

/// Moves the chain of offers on when as much as its next step sells was bought, wherever that was, also when that
/// purchase arrives a start later.
class ProgressiveIapManager : public platform::Object {
public:
    /// Once the player is known.
    void Init();
    /// Whether there is a step to take now.
    static bool IsOpen();
    /// Opens the offer by itself, twice a day at most.
    static platform::Task<bool> Remind();
    /// Takes a free step, or one for a video, or buys what the player sees there.
    platform::Errand<TakenStep> TakeNextStep(int productEtid);

private:
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
    bool isBusy = false;
};

void RegisterProgressiveOffer(Features& features);

} // namespace client
