#pragma once

#include "social/friends/PeopleList.h"
#include "social/teams/TeamDialog.h"

namespace client {

struct TeamMemberCellData : ListCellData {
    std::string Subject() const override { return std::to_string(Member.PlayerId); }
    TeamMember Member;
    std::optional<PlayerProfile> Profile;
    int Rank = 0, ProgressionScore = 0; // Rank is counted from 1
};

class TeamMemberCell : public ListCellItem {
public:
    static void Describe(platform::Description& d);

private:
    void OnNewDataReceived() override;
    void OnFrame() override;
    void OnClick();

    platform::Ref<platform::Text> RankLabel, ScreenName, RoleLabel, ScoreLabel;
    platform::Ref<PlayerProfilePic> PlayerProfile;
    platform::Ref<platform::Node> MyDetails, OnlineBadge, EditMark;
    platform::Seconds lastUpdate{0};
};

/// Lists the members of the team, sorted by role, then by score.
class TeamRosterPage : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override { WrapErrors(BeginRenderMyTeam()); }

private:
    platform::Task<void> BeginRenderMyTeam();
    void OnInfoClicked();

    platform::Ref<ScrollingListView> MyTeamRosterContents;
    platform::Ref<platform::Text> MemberCountLabel, TeamScoreLabel;
    platform::Ref<platform::Node> HasTeamState, HasNoTeamState, EditPrompt;
    bool isListInitialized = false;
};

/// Lists the players who have asked to join. Only members who may accept them see this page.
class TeamRequestsPage : public TeamPage {
public:
    static void Describe(platform::Description& d);
    void Render() override { WrapErrors(BeginRender()); }

private:
    void OnDisabled() override;
    platform::Task<void> BeginRender();
    /// Reduces the dialog's height so that it ends below the last row.
    void FitDialogHeight();
    platform::Task<void> AnswerJoinRequest(PlayerProfile profile, bool isAccepted);

    platform::Ref<PeopleListView> PendingRequestContents;
    platform::Ref<platform::Node> HasNoPendingRequestsState;
    bool isListInitialized = false;
};

} // namespace client
