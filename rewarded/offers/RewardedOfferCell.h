#pragma once

#include "platform/draw/Text.h"
#include "rewarded/play/RewardedCatalog.h"
#include "ui/lists/ListCells.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// Translates the name of an offer if it is a localisation key. Returns any other name unchanged.
std::string LocaliseOfferName(const std::string& name);

struct RewardedOfferData : ListCellData {
    std::string Subject() const override { return std::to_string(Offer.Id); }
    RewardedOffer Offer;
    bool IsLastInList = false;
};

/// Shows an offer with its task and its payment. Also shows the remaining time, or that the offer is complete or has
/// expired.
class RewardedOfferCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    /// Shows an offer. Call this only for a cell outside a list, since a list fills its cells itself.
    void Show(const RewardedOffer& offer, bool isLast);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> OfferTitle, OfferTimerText, OfferValueUsd;
    platform::Ref<StateSwitch> OfferStatus; // states: "incomplete", "expired", "complete"
    platform::Ref<platform::Node> LeftLine; // line that connects the offer to the next one
};

} // namespace client
