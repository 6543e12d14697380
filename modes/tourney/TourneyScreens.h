#pragma once

#include "modes/events/EventPrizes.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/ScreenView.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// The name of the timer in the player's record that runs while tourney points are doubled.
constexpr const char* TourneyBoosterTimer = "wpt_booster";

/// Gets the player's final place and grants its prize. Returns nullopt if the service does not answer.
platform::DetachedTask<std::optional<EventResult>> ClaimTourney(EventInstance event);
/// Shows the player's result in the tourney, and reports the result to analytics.
platform::Task<void> ShowTourneyOver(EventResult result);

/// Announces a tourney, before it begins and after it has begun.
class WeekendPointsTourneyStartDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(EventInstance event);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Render();

    platform::Ref<platform::Text> bodyText1, bodyText2;
    platform::Ref<StateSwitch> statusStateSwitch, leagueStateSwitch;
    platform::Ref<TimeLeftLabel> timerLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes; // the prizes for the first place
};

/// The screen of a tourney. Shows the ranking, and offers double points for watching a video.
class WeekendPointsTourneyView : public ScreenView {
public:
    static void Describe(platform::Description& d);
    void OnShowing(bool back) override;

private:
    void OnFrame() override;
    void Render();
    void UpdateBooster();
    void ActivateBooster() { WrapErrors(BeginActivateBooster()); }
    platform::Task<void> BeginActivateBooster();

    platform::Ref<EventLeaderboardWidget> Ranking;
    /// The states of `stateSwitch` are named after leagues, e.g. "pro". Those of `boosterStateSwitch` are "activate",
    /// "activated" and "none".
    platform::Ref<StateSwitch> stateSwitch, boosterStateSwitch;
    platform::Ref<TimeLeftLabel> boosterTimerLabel;
    std::optional<EventInstance> event;
    bool isWatching = false;
};

/// The tourney's card on the home screen.
class WeekendPointsTourneyCarouselItem : public CarouselScrollerItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override { Setup(); }
    void OnFrame() override;
    void Setup();
    platform::Task<void> UpdateLeaderboard();
    void OnClicked();

    platform::Ref<StateSwitch> statusStateSwitch;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> titleText, rankText, scoreText;
    std::optional<EventInstance> event;
    bool wasUpcoming = false;
    platform::Seconds nextUpdate{0};
};

} // namespace client
