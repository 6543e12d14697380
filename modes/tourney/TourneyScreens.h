#pragma once

#include "modes/events/EventPrizes.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/ScreenView.h"
#include "ui/widgets/CarouselScroller.h"

namespace client {

/// A timer of the player. Until it ends, points in the tourney count twice.
constexpr const char* TourneyBoosterTimer = "wpt_booster";

/// Settles the player's place and grants its prize. Returns nullopt if the service does not answer.
platform::DetachedTask<std::optional<EventResult>> ClaimTourney(EventInstance event);
/// Shows the player's result in the tourney.
platform::Task<void> ShowTourneyOver(EventResult result);

/// Introduces a tourney before it begins, and again when it has begun.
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
    std::vector<platform::Ref<ShopBundleSingleItem>> Prizes; // prizes for the first place
};

/// Shows the ranking, and offers a video for double points.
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
    platform::Ref<StateSwitch> stateSwitch, boosterStateSwitch; // the league; "activate", "activated" or "none"
    platform::Ref<TimeLeftLabel> boosterTimerLabel;
    std::optional<EventInstance> event;
    bool isWatching = false;
};

/// The tourney's card at home.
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
