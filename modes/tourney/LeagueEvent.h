#pragma once

#include "platform/draw/Image.h"
#include "services/social/events/EventManager.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/AnimatedTextLabel.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The tourney that runs, with the player's points; not to be seen without one. A layout puts it where he looks after
/// his points anyway. It hops when he comes back with more, and a tap tells how he stands.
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

/// How the player stands in a tourney, how it is played and how long it runs, with the way to its ranking.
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
    platform::Ref<StateSwitch> PhaseSwitch; // "active" or "finished"
    platform::Ref<TimeLeftLabel> timeRemainingLabel;
};

} // namespace client
