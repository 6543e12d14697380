#pragma once

#include "modes/events/EventPrizes.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ProgressBar.h"

namespace client {

/// Opens the event's own screen if EventOpeners has one for its type. Otherwise opens the dialog that fits the event's
/// state, and waits until it closes.
platform::Task<void> OpenEvent(EventInstance event);
/// Functions that open events which have their own screens. Register one with, for example,
/// `EventOpeners[EventType::WackyMode] = &OpenWackyMode`.
inline std::map<EventType, std::function<platform::Task<void>(EventInstance)>> EventOpeners;

/// Shows an event's rules and time left. Depending on the layout, also shows the ranking or the progress towards the
/// next prize. When the dialog closes, the rewards of reached goals are claimed.
class EventDialog : public AnswerDialog<bool> {
public:
    /// Shows the dialog and waits until it is closed. Returns whether the player tapped the button to play.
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
    platform::Ref<StateSwitch> PhaseSwitch; // states: "upcoming", "running", "claimable", "completed" or "over"
    platform::Ref<TimeLeftLabel> Timer;
    platform::Ref<ProgressBar> Progress;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
    platform::Ref<EventLeaderboardWidget> Ranking;
    platform::Ref<platform::Node> SplashImageContainer;
    platform::Ref<platform::Node> firstPrize; // shown only for events with a ranking, until they end

    EventInstance event;
    std::optional<Phase> shownPhase;
};

/// The large picture of an event, with the event's name.
class EventSplashImage : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const EventInstance& event);

private:
    platform::Ref<platform::Text> TextLabel;
};

/// Shows the player's result in an ended ranking. If there is a prize, it has already been granted.
class EventRewardsDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(EventResult result, std::string layout = "UI/Events/EventRewardsDialog");
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    void ShowPlace(int place);
    platform::Task<void> FetchPlace();

    platform::Ref<PlayerProfilePic> myPlayerProfile;
    platform::Ref<platform::Text> HeaderText, BodyText, myRankLabel, myScoreLabel;
    platform::Ref<EventLeaderboardWidget> Ranking;
    /// States: "won"; "nothing" if the player gets no prize; "known" if the prize was already claimed earlier.
    platform::Ref<StateSwitch> prizeSwitch;
    std::vector<platform::Ref<ShopBundleSingleItem>> Rewards;
};

} // namespace client
