#pragma once

#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/tabs/TabContainer.h"

namespace client {

/// Sends the player's scores to the service: at the start of a session, after purchases and after matches.
class GameLeaderboardManager : public platform::Object {
public:
    void Init();
    platform::Task<void> OnSessionStart(bool isNewDay);

    platform::Task<bool> SyncAllScores();
    /// Sends the scores that a match may have changed: the rating and the gems held; with stakes, all scores for gems.
    platform::Task<bool> RecordMatchCompleted(bool hadStakes);

    // --- Word levels: a board for each level and stage, by number
    platform::Task<bool> RecordLevelBegan(int level);
    platform::Task<bool> RecordLevelCompleted(int level, std::chrono::milliseconds duration);
    platform::Task<bool> RecordStageCompleted(int stage);
    /// Returns players to show on the map near this stage, by stage: those who were the last to complete the stage
    /// before it.
    platform::Task<std::map<int, std::vector<PlayerProfile>>> FetchWorldMapAroundStage(int stage);
};

/// A page with one board, for all players or for friends.
class LeaderboardView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// The name of the board at the service and of its tab. "event" and "league_event" are the rankings of a global
    /// event and of the weekend tournament.
    std::string LeaderboardName;
    platform::Ref<TabButton> RelevantButton;
    /// Shows the rules of an event. Returns whether the player wants to play now. Set by the feature that shows events.
    static inline std::function<platform::Task<bool>(EventInstance event)> ShowRules;

    /// The event is for the page "event"; without one, the page shows the current event.
    void Init(std::optional<EventInstance> event);
    bool CanBeRendered() const;
    /// Called when the page is first shown.
    void Render();

private:
    void ShowEveryone();
    void ShowFriends();
    void OnInviteClicked();
    /// Connects to the social network, which adds the friends from there.
    void OnConnectClicked() { WrapErrors(BeginConnect()); }
    platform::DetachedTask<void> BeginConnect();
    void OnTutorialClicked();

    platform::Ref<EventLeaderboardWidget> ListView;
    platform::Ref<StateSwitch> scopeSwitch; // "everyone" or "friends"; only on the board of ratings
    platform::Ref<platform::Node> ConnectButton;
    platform::Ref<platform::Text> eventName, rulesText;
    platform::Ref<TimeLeftLabel> endsIn;
    std::optional<EventInstance> event;
    bool isRendered = false;
};

/// Several boards in tabs.
class LeaderboardDialog : public AnswerDialog<bool> {
public:
    /// Begins with this board, or the rating if it is not available. The event is for the page "event".
    static platform::Task<bool> Display(std::string board, std::optional<EventInstance> event = {});
    /// Shows a board that has no tab, for developers.
    static platform::Task<bool> DisplayBoard(std::string board);
    static void Describe(platform::Description& d);

    struct Request {
        std::string Board;
        std::optional<EventInstance> Event;
        bool HasNoTabs = false;
    };

private:
    void Show() override;

    std::vector<platform::Ref<LeaderboardView>> Views;
    platform::Ref<TabContainer> tabs;
};

void RegisterLeaderboards(Features& features);

} // namespace client
