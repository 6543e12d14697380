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
    /// Sends the scores that a match may have changed: the rating and the current number of gems. After a match with
    /// stakes, also sends the gems earned, won and purchased.
    platform::Task<bool> RecordMatchCompleted(bool hadStakes);

    // --- Word levels. Each level and each stage has a separate leaderboard.
    platform::Task<bool> RecordLevelBegan(int level);
    platform::Task<bool> RecordLevelCompleted(int level, std::chrono::milliseconds duration);
    platform::Task<bool> RecordStageCompleted(int stage);
    /// Returns other players near `stage` on the world map. The key is the stage that they have reached.
    platform::Task<std::map<int, std::vector<PlayerProfile>>> FetchWorldMapAroundStage(int stage);
};

/// A page that shows one leaderboard, with all players or only with friends.
class LeaderboardView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// The name of the leaderboard at the service. "event" stands for the leaderboard of an event, and "league_event"
    /// for that of a weekend tourney.
    std::string LeaderboardName;
    platform::Ref<TabButton> RelevantButton;
    /// Shows the rules of an event. Returns whether the player wants to play now. The feature that owns the events sets
    /// this function.
    static inline std::function<platform::Task<bool>(EventInstance event)> ShowRules;

    /// Prepares the page. Only the page "event" uses `event`; if it is empty, that page shows the current event.
    void Init(std::optional<EventInstance> event);
    bool CanBeRendered() const;
    /// Shows the scores when the page is opened for the first time. Later calls do nothing.
    void Render();

private:
    void ShowEveryone();
    void ShowFriends();
    void OnInviteClicked();
    /// Connects to the social network, which adds the player's friends from that network.
    void OnConnectClicked() { WrapErrors(BeginConnect()); }
    platform::DetachedTask<void> BeginConnect();
    void OnTutorialClicked();

    platform::Ref<EventLeaderboardWidget> ListView;
    /// States: "everyone" or "friends"; only the leaderboard of ratings has this switch.
    platform::Ref<StateSwitch> scopeSwitch;
    platform::Ref<platform::Node> ConnectButton;
    platform::Ref<platform::Text> eventName, rulesText;
    platform::Ref<TimeLeftLabel> endsIn;
    std::optional<EventInstance> event;
    bool isRendered = false;
};

/// Shows several leaderboards in tabs.
class LeaderboardDialog : public AnswerDialog<bool> {
public:
    /// Opens the dialog on the tab `board`. If that leaderboard is unavailable, opens the tab with the ratings. The tab
    /// "event" shows `event`, or by default the running event.
    static platform::Task<bool> Display(std::string board, std::optional<EventInstance> event = {});
    /// Shows a leaderboard that has no tab. Used by developer tools.
    static platform::Task<bool> DisplayBoard(std::string board);
    static void Describe(platform::Description& d);

    struct LeaderboardRequest {
        std::string Board;
        std::optional<EventInstance> Event;
        bool HidesTabs = false;
    };

private:
    void Show() override;

    std::vector<platform::Ref<LeaderboardView>> Views;
    platform::Ref<TabContainer> tabs;
};

void RegisterLeaderboards(Features& features);

} // namespace client
