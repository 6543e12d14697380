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

/// The row of a team in the search. If the player can join the team, the row has a button for that.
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

/// Asks the service to let the player join the team. Returns false if that fails, or if the team has to approve the
/// request first.
platform::Task<bool> JoinTeam(TeamSummary team, std::string source);

/// Returns the reason why the player cannot join this team. Empty if the player can join, or is already a member.
std::string DescribeJoinObstacle(const TeamSummary& team);

/// Finds teams by name. Players without a team also see recommended teams, and can create a new one.
class TeamSearchPage : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override;
    /// Shows the teams found. If `found` has no value, shows that the service has not answered.
    void ShowResults(TeamManager::Summaries found);

private:
    void OnCreated() override;
    /// Clears the search when the player has joined or left a team.
    void ClearSearchIfTeamChanged();
    void OnSearchClicked();
    void CreateTeamClicked();
    platform::Task<void> LoadResults(std::string term);

    platform::Ref<ScrollingListView> SearchContents;
    platform::Ref<platform::TextField> SearchInput;
    platform::Ref<platform::Text> SearchErrorText;
    platform::Ref<platform::Node> SearchLoadingScreen, RecommendationsLabel, createButton;
    /// The search term of the shown results; empty for recommended teams. No value if no results are shown.
    std::optional<std::string> shownTerm;
    int latestSearch = 0;
    bool hadTeam = false;
};

} // namespace client
