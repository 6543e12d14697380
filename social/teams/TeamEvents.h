#pragma once

#include "social/ranking/EventLeaderboardWidget.h"
#include "social/teams/TeamDialog.h"

namespace client {

/// Events in which teams compete: what a player reaches counts for his team. Nothing in the game brings points of its
/// own accord yet.
class TeamEventManager : public platform::Object {
public:
    /// The one that runs, else the next; none when there is none.
    std::optional<EventInstance> FindEvent() const;
    /// The first to end of those that run or, if they are wanted, of those to come.
    std::optional<EventInstance> FindEvent(EventType type, bool hasToRun = true) const;
    /// In a "best" event the player's best score counts, in a "total" one all that he earns.
    void SubmitLeaderboardScore(EventType type, int newScore) const;
    /// Forgets those that the service no longer tells of.
    platform::Task<void> OnSessionStart(bool isNewDay);
};

/// A team's place in such an event.
struct TeamRankingRow : ListCellData {
    std::string Subject() const override { return std::to_string(Team.TeamId); }
    TeamSummary Team;
    int Rank = 0; // the first is 1
    std::int64_t Score = 0;
};

class TeamRankingCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Text> RankLabel, TeamName, ScoreLabel;
    platform::Ref<TeamEmblem> Emblem;
    platform::Ref<platform::Node> MyDetails;
};

/// When it begins, or how it stands among players and among teams.
class TeamEventView : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override;
    void ShowRanking(const std::string& which);
    /// Rows for the places of teams; those that the service no longer knows are left out.
    void ShowTeams(const EventLeaderboard& board, const std::vector<TeamSummary>& teams);

private:
    void OnTeamTabClicked() { ShowRanking("players"); }
    void OnInterTeamTabClicked() { ShowRanking("teams"); }
    platform::Task<void> LoadTeams();

    platform::Ref<StateSwitch> TeamEventActiveState; // event, soon_event, no_event
    platform::Ref<StateSwitch> Which;                // players, teams
    platform::Ref<TimeLeftLabel> UpcomingEventTimer, ActiveEventTimer;
    platform::Ref<EventLeaderboardWidget> TeamLeaderboardView;
    platform::Ref<ScrollingListView> GlobalLeaderboardView;
    platform::Ref<platform::Text> eventName, eventRules;
    std::vector<platform::Ref<ShopBundleSingleItem>> prizes; // of the first place
    platform::Ref<platform::Node> InterTeamTab, firstPrize;
    std::optional<EventInstance> event;
    bool isReady = false;
};

} // namespace client
