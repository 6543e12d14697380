#pragma once

#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/BaseDialog.h"
#include "ui/Features.h"
#include "ui/tabs/TabContainer.h"

namespace client {

/// Tells the service what of the player stands on its boards: at a session's start, after purchases and after matches.
class GameLeaderboardManager : public platform::Object {
public:
    void Init();
    platform::Task<void> OnSessionStart(bool isNewDay);

    platform::Task<bool> SyncAllScores();
    /// What a match may have changed; gems as well, when some were at stake.
    platform::Task<bool> RecordMatchCompleted(bool hadStakes);

    // --- Word levels: boards for each level and stage, by their numbers
    platform::Task<bool> RecordLevelBegan(int level);
    platform::Task<bool> RecordLevelCompleted(int level, std::chrono::milliseconds duration);
    platform::Task<bool> RecordStageCompleted(int stage);
    /// Who plays on the stages near this one, by stage: some of those who were the last to complete the one before.
    platform::Task<std::map<int, std::vector<PlayerProfile>>> FetchWorldMapAroundStage(int stage);
};

/// A page with one board: the best of all players, or the player among his friends.
class LeaderboardView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// The board, by the name that the service knows, which is also the name of its tab. "event" and "league_event" are
    /// the rankings of an event for everybody and of the weekend's tourney.
    std::string LeaderboardName;
    platform::Ref<TabButton> RelevantButton;
    /// How an event is played. Whether he wants to, now; set by who shows events.
    static inline std::function<platform::Task<bool>(EventInstance event)> ShowRules;

    /// The event is for the page of that name; without one it takes the one that runs.
    void Init(std::optional<EventInstance> event);
    bool CanBeRendered() const;
    /// When it is looked at first.
    void Render();

private:
    void ShowEveryone();
    void ShowFriends();
    void OnInviteClicked();
    /// Brings his friends from the social network.
    void OnConnectClicked() { WrapErrors(BeginConnect()); }
    platform::Errand<void> BeginConnect();
    void OnTutorialClicked();

    platform::Ref<EventLeaderboardWidget> ListView;
    platform::Ref<StateSwitch> scopeSwitch; // "everyone" or "friends"; only for the rating, which friends tell
    platform::Ref<platform::Node> ConnectButton;
    platform::Ref<platform::Text> eventName, rulesText;
    platform::Ref<TimeLeftLabel> endsIn;
    std::optional<EventInstance> event;
    bool isRendered = false;
};

/// Several boards, a tab for each.
class LeaderboardDialog : public AnswerDialog<bool> {
public:
    /// Begins with that board, or the first one that can be seen. The event is for the page of that name.
    static platform::Task<bool> Display(std::string board, std::optional<EventInstance> event = {});
    /// One that players have no tab for: developers see what their service holds.
    static platform::Task<bool> DisplayBoard(std::string board);
    static void Describe(platform::Description& d);

    struct Shown {
        std::string Board;
        std::optional<EventInstance> Event;
        bool IsAlone = false;
    };

private:
    void Show() override;

    std::vector<platform::Ref<LeaderboardView>> Views;
    platform::Ref<TabContainer> tabs;
};

void RegisterLeaderboards(Features& features);

} // namespace client
