#pragma once

#include "progression/achievements/AchievementUI.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the daily goal as a row or a card. While no goal is active, shows the time until the next one.
class AchievementUIDaily : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Setup();
    AchievementUI& Goal() const { return *goal; }

private:
    void OnCreated() override;
    void OnEnabled() override { Setup(); }
    /// Opens the achievements page.
    void OnClicked();

    platform::Ref<AchievementUI> goal;
    platform::Ref<StateSwitch> dayState; // states: "goal", "pause", "locked"
    std::vector<platform::Ref<TimeLeftLabel>> timeLeft;
};

} // namespace client
