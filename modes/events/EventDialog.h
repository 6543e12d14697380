#pragma once

#include "modes/events/EventPrizes.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Opens what there is to see of an event: how one joins it, how one stands, or the rankings. Ends when that is closed.
platform::Task<void> OpenEvent(EventInstance event);
/// A mode that has screens of its own for its events opens them itself: `EventWays[EventType::WackyMode] =
/// &OpenWackyMode`.
inline std::map<EventType, std::function<platform::Task<void>(EventInstance)>> EventWays;

/// All about one event: its rules and time, and, as far as its layout has room for them, the progress towards the next
/// prize or the ranking. Whoever closes it has what he has reached.
class EventDialog : public AnswerDialog<bool> {
public:
    /// Whether the player wants to play now.
    static platform::Task<bool> Display(EventInstance event, std::string layout);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    enum class Phase { Upcoming, Running, Claimable, Completed, Over };

    void Show() override;
    void Render();
    void ShowSplash(const std::string& layout);
    void ShowGoal(const EventGoals& goals);
    Phase FindPhase() const;
    void OnPlayClicked() { CloseWith(true); }

    platform::Ref<platform::Text> TitleText, RulesText;
    platform::Ref<StateSwitch> PhaseSwitch; // "upcoming", "running", "claimable", "completed" or "over"
    platform::Ref<TimeLeftLabel> Timer;
    platform::Ref<ProgressBar> Progress;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
    platform::Ref<EventLeaderboardWidget> Ranking;
    platform::Ref<platform::Node> SplashImageContainer;
    platform::Ref<platform::Node> firstPrize; // of a ranking

    EventInstance event;
    std::optional<Phase> shown;
};

/// The splash of an event: a picture with its name.
class EventSplashImage : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const EventInstance& event);

private:
    platform::Ref<platform::Text> TextLabel;
};

/// How an event with a ranking ended for the player. What he has won is his already.
class EventRewardsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(EventResult result, std::string layout = "UI/Events/EventRewardsDialog");
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void ShowPlace(int place);
    platform::Task<void> FindPlace();

    platform::Ref<PlayerProfilePic> myPlayerProfile;
    platform::Ref<platform::Text> HeaderText, BodyText, myRankLabel, myScoreLabel;
    platform::Ref<EventLeaderboardWidget> Ranking;
    platform::Ref<StateSwitch> prizeSwitch; // "won", "nothing", or "known" for who looks at it again
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
};

} // namespace client
