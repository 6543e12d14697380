#pragma once

#include "progression/achievements/AchievementUI.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The goal of the day as a row or a card: the goal, or how long it is until the next one.
class AchievementUIDaily : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup();
    AchievementUI& Goal() const { return *goal; }

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    /// To the page with all of them.
    void OnClicked();

    platform::Ref<AchievementUI> goal;
    platform::Ref<StateSwitch> dayState; // goal, pause, locked
    std::vector<platform::Ref<TimeLeftLabel>> timeLeft;
};

} // namespace client
