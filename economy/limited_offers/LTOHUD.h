#pragma once

#include "economy/limited_offers/ShopItemLTOView.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Button for one running offer, with its remaining time and its discount. Opens the offer.
class LTOHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Init(int ltoEtid);

private:
    void OnClick();

    platform::Ref<TimeLeftLabel> timeRemainingLabel;
    platform::Ref<platform::Text> discountLabel;
    platform::Ref<LTOPresentationComponents> presentation;
    int etid = 0;
};

/// A row of buttons for the first `MaxOffers` running offers. The content may set another layout for an offer's button.
class LTOHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();

    int MaxOffers = 2;
    std::map<int, platform::Ref<platform::Node>> CurrentLTOButtons; // buttons by the offer's entity template id
};

} // namespace client
