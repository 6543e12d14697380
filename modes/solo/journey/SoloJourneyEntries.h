#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/CarouselScroller.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The journey's card on the events page: its progress, the time left, or the start of the next journey.
class SoloJourneyEventView : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { Setup(); }
    void Setup();
    void OnPlayClicked();
    void OnClaimClicked();
    void OnHelpClicked();

    platform::Ref<StateSwitch> mainStateSwitch; // states: "active", "claimable", "complete", "ended"
    platform::Ref<TimeLeftLabel> timeRemainingText;
    platform::Ref<platform::Text> nameText, progressAmountText;
    platform::Ref<platform::Node> iconContainer, progressSlider, progressSliderFull, newBadge;
};

/// The journey's card at home, with a mark for each level.
class SoloJourneyCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override { Setup(); }
    void OnCreated() override;
    void Setup();
    void OnClicked();

    platform::Ref<platform::Text> prizeText;
    platform::Ref<StateSwitch> progressItemTemplate; // states: "complete", "uncomplete"
    std::vector<platform::Ref<StateSwitch>> marks;
};

} // namespace client
