#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/Bouncer.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A progress bar with the stars earned this month, and the month's four chests.
class SoloMonthBar : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render();
    /// Starts the bounce animation of the chests that the player can claim.
    void RefreshBouncers();
    /// Returns the numbers of the chests that the player can claim now, from 1.
    std::vector<int> ClaimableChests() const;

private:
    void OnEnabled() override { Render(); }

    struct Milestone {
        platform::Ref<platform::Text> tierLabel;
        platform::Ref<StateSwitch> milestoneState; // states: "wait", "claim", "done"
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
