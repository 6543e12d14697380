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
    platform::Task<void> Look();
    void OnJoinClicked();
    platform::Task<void> Join();

    platform::Ref<platform::Text> TeamName, MemberCapacityLabel, StateLabel;
    platform::Ref<platform::Node> OpenJoinButton, ApprovalNeededButton;
    platform::Ref<TeamEmblem> Emblem;
    bool isBusy = false;
};

/// Joins it behind a waiting text, or asks for that. What came of it is told; true when he is in.
platform::Task<bool> JoinTeam(TeamSummary team, std::string source);

/// Empty where he can, and for his own.
std::string WhyNotToJoin(const TeamSummary& team);

/// Teams by name. Players without one see at once what would suit them, and may found their own.
class TeamSearchPage : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override;
    /// None: the service did not answer.
    void Show(TeamManager::Summaries found);

private:
    void OnCreated() override;
    /// What he has looked for is no help any more once he has found a team or left one.
    void ForgetSearchOfOldTeam();
    void OnSearchClicked();
    void CreateTeamClicked();
    platform::Task<void> Load(std::string term);

    platform::Ref<ScrollingListView> SearchContents;
    platform::Ref<platform::TextField> SearchInput;
    platform::Ref<platform::Text> SearchErrorText;
    platform::Ref<platform::Node> SearchLoadingScreen, RecommendationsLabel, createButton;
    std::optional<std::string> shownTerm; // empty: recommendations
    int asked = 0;
    bool hadTeam = false;
};

} // namespace client
