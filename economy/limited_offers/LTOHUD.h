#pragma once

#include "economy/limited_offers/ShopItemLTOView.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Leads to an offer that runs: how long still, and what one saves.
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

/// A button for each offer that runs, side by side. Offers bring a look of their own.
class LTOHUD : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void Render();

    int MaxOffers = 2;
    std::map<int, platform::Ref<platform::Node>> CurrentLTOButtons; // by the offer
};

} // namespace client
