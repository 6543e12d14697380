#pragma once

#include "platform/draw/Text.h"
#include "rewarded/play/RewardedCatalog.h"
#include "ui/lists/ListCells.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Returns the name of an offer or card as the player reads it: localised if it is a known key, else as the service
/// sent it.
std::string LocaliseOfferName(const std::string& name);

struct RewardedOfferData : ListCellData {
    std::string Subject() const override { return std::to_string(Offer.Id); }
    RewardedOffer Offer;
    bool IsLastInList = false;
};

/// An offer: its task, its payment, and the remaining time or that it is complete.
class RewardedOfferCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    /// Shows an offer outside a list.
    void Show(const RewardedOffer& offer, bool isLast);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> OfferTitle, OfferTimerText, OfferValueUsd;
    platform::Ref<StateSwitch> OfferStatus; // "incomplete", "expired" or "complete"
    platform::Ref<platform::Node> LeftLine; // connects the offer to the next one
};

} // namespace client
