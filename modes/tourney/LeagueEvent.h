#pragma once

#include "platform/draw/Image.h"
#include "services/social/events/EventManager.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/AnimatedTextLabel.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the running tourney that the player has joined, and the player's points. Hidden if there is none. Plays a
/// bounce animation if the points have risen since the bar last appeared. A tap opens the details.
class LeagueEventBar : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void Setup();
    void ShowNewScore();
    void OnClicked();

    platform::Ref<platform::Node> container, boosterIcon;
    platform::Ref<platform::Image> eventIcon;
    platform::Ref<AnimatedTextLabel> titleTextAnimated;
    platform::Ref<platform::Text> scoreText;

    std::optional<EventInstance> event;
    int shownScore = 0;
    platform::Seconds lastTick{};
};

/// Shows the player's place in a tourney, its rules and the time left, with a button for the ranking.
class LeagueEventDetailsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(EventInstance event);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Render();
    platform::Task<void> ShowPlace();
    void OnOkClicked() { CloseWith(true); }
    void OnLeaderboardButtonClicked();

    platform::Ref<platform::Text> titleText, rankText, scoreText, rulesText;
    platform::Ref<StateSwitch> PhaseSwitch; // states: "active" or "finished"
    platform::Ref<TimeLeftLabel> timeRemainingLabel;
};

} // namespace client
