#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/Bouncer.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// The stars of the month on a bar with its four chests.
class SoloMonthBar : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render();
    /// Animates the chests that can be opened.
    void RefreshBouncers();
    /// Returns the chests that can be claimed now, counted from 1.
    std::vector<int> ClaimableChests() const;

private:
    void OnEnabled() override { Render(); }

    struct Milestone {
        platform::Ref<platform::Text> tierLabel;
        platform::Ref<StateSwitch> milestoneState; // "wait", "claim", "done"
        platform::Ref<Bouncer> bouncer;
        float sliderValue = 0; // position on the bar, 0 to 1
        static void Describe(platform::Description& d) {
            d.Bind<&Milestone::tierLabel, &Milestone::milestoneState, &Milestone::sliderValue>();
            d.Optional<&Milestone::bouncer>();
        }
    };
    std::vector<Milestone> rewardsMilestones;
    platform::Ref<platform::Node> progressSlider, progressSliderFull;
    platform::Ref<platform::Text> rewardsProgressLabel;
};

} // namespace client
