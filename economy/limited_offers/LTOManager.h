#pragma once

#include "platform/core/Task.h"

namespace client {

struct Features;

/// Starts and ends limited-time offers automatically, and records purchases from them.
class LTOManager : public platform::Object {
public:
    void Init();
    /// Starts and ends offers that are due. Called every frame, but checks the offers only twice a second.
    void Update();
    bool IsEnabled() const { return isUnlocked; }

private:
    void UpdateLTOs();
    void OnPurchased(const game::ConsumablePurchasedModelEvent& event);
    platform::DetachedTask<void> MarkLtoPurchaseComplete(int ltoEtid);

    bool isUnlocked = false;
    platform::Seconds lastUpdate{-1};
};

void RegisterLimitedOffers(Features& features);

} // namespace client
