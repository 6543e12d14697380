#pragma once

#include "progression/achievements/AchievementUI.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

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
