#pragma once

#include "social/ranking/EventLeaderboardWidget.h"
#include "social/teams/TeamDialog.h"

namespace client {

class TeamEventManager : public platform::Object {
public:
    /// Returns the running team event, or else the next one. Empty if there is neither.
    std::optional<EventInstance> FindEvent() const;
    /// Returns the event of this type that ends first. Considers running events, or future ones if `isRunning` is
    /// false.
    std::optional<EventInstance> FindEvent(EventType type, bool isRunning = true) const;
    /// Submits a score of the player. A "best" event counts the player's highest score, and a "total" event the sum of
    /// all scores.
    void SubmitLeaderboardScore(EventType type, int newScore) const;
    /// Deletes the player's data of events that the service no longer lists.
    platform::Task<void> OnSessionStart(bool isNewDay);
};

/// A row of the ranking of teams.
struct TeamRankingRow : ListCellData {
    std::string Subject() const override { return std::to_string(Team.TeamId); }
    TeamSummary Team;
    int Rank = 0; // counted from 1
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

class TeamEventView : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override;
    void ShowRanking(const std::string& rankingName);
    /// Shows the ranking of teams. Leaves out teams that the service no longer knows.
    void ShowTeamRanking(const EventLeaderboard& board, const std::vector<TeamSummary>& teams);

private:
    void OnTeamTabClicked() { ShowRanking("players"); }
    void OnInterTeamTabClicked() { ShowRanking("teams"); }
    platform::Task<void> LoadTeamRanking();

    platform::Ref<StateSwitch> TeamEventActiveState; // states: "event", "soon_event" or "no_event"
    platform::Ref<StateSwitch> rankingSwitch;        // states: "players" or "teams"
    platform::Ref<TimeLeftLabel> UpcomingEventTimer, ActiveEventTimer;
    platform::Ref<EventLeaderboardWidget> TeamLeaderboardView;
    platform::Ref<ScrollingListView> GlobalLeaderboardView;
    platform::Ref<platform::Text> eventName, eventRules;
    std::vector<platform::Ref<ShopBundleSingleItem>> prizes; // the prizes for the first place
    platform::Ref<platform::Node> InterTeamTab, firstPrize;
    std::optional<EventInstance> event;
    bool isListInitialized = false;
};

} // namespace client
