#pragma once

#include "platform/draw/Text.h"
#include "rewarded/play/RewardedCatalog.h"
#include "ui/lists/ListCells.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// What the service calls an offer or a card: the game's own are named by a text here, those of partners as they say
/// it.
std::string InPlayersWords(const std::string& name);

struct RewardedOfferData : ListCellData {
    std::string Subject() const override { return std::to_string(Offer.Id); }
    RewardedOffer Offer;
    bool IsLastInList = false;
};

/// An offer: what has to be done, what it pays, how much time is left or that it is done.
class RewardedOfferCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    /// Outside a list.
    void Show(const RewardedOffer& offer, bool isLast);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> OfferTitle, OfferTimerText, OfferValueUsd;
    platform::Ref<StateSwitch> OfferStatus; // incomplete, expired, complete
    platform::Ref<platform::Node> LeftLine; // leads to the next one
};

} // namespace client
