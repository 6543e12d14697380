#pragma once

#include "platform/widgets/TextField.h"
#include "services/social/teams/TeamManager.h"
#include "social/teams/TeamDialog.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

struct TeamCellData : ListCellData {
    std::string Subject() const override { return std::to_string(Summary.TeamId); }
    TeamSummary Summary;
};

/// A team that the player may join.
class TeamCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnClick();
    platform::Task<void> ShowTeamInfo();
    void OnJoinClicked();
    platform::Task<void> Join();

    platform::Ref<platform::Text> TeamName, MemberCapacityLabel, StateLabel;
    platform::Ref<platform::Node> OpenJoinButton, ApprovalNeededButton;
    platform::Ref<TeamEmblem> Emblem;
    bool isBusy = false;
};

/// Joins a team or asks to join it, behind a loading text, and shows the result. Returns whether the player is now a
/// member.
platform::Task<bool> JoinTeam(TeamSummary team, std::string source);

/// Returns why the player cannot join this team; empty if they can, or are a member.
std::string DescribeJoinObstacle(const TeamSummary& team);

/// Finds teams by name. Players without a team also see recommendations, and can create their own.
class TeamSearchPage : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override;
    /// Shows the teams found. Without a value, tells that the service has not answered.
    void Show(TeamManager::Summaries found);

private:
    void OnCreated() override;
    /// Clears the search when the player has joined or left a team.
    void ClearSearchIfTeamChanged();
    void OnSearchClicked();
    void CreateTeamClicked();
    platform::Task<void> Load(std::string term);

    platform::Ref<ScrollingListView> SearchContents;
    platform::Ref<platform::TextField> SearchInput;
    platform::Ref<platform::Text> SearchErrorText;
    platform::Ref<platform::Node> SearchLoadingScreen, RecommendationsLabel, createButton;
    std::optional<std::string> shownTerm; // empty: recommendations
    int latestSearch = 0;
    bool hadTeam = false;
};

} // namespace client
