#pragma once

#include "platform/core/Task.h"

namespace client {

struct Features;

/// Begins and ends offers that run for a while, without the player doing anything, and notes what he buys of them.
class LTOManager : public platform::Object {
public:
    void Init();
    /// Every frame.
    void Update();
    /// Whether offers are shown yet.
    bool IsEnabled() const { return isReady; }

private:
    void UpdateLTOs();
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
    platform::Errand<void> MarkLtoPurchaseComplete(int ltoEtid);

    bool isReady = false;
    platform::Seconds lastUpdate{-1};
};

void RegisterLimitedOffers(Features& features);

} // namespace client
