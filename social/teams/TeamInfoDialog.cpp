#include "social/teams/TeamInfoDialog.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "platform/core/ReentrancyGuard.h"
#include "social/teams/CreateEditTeamDialog.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamRequests.h"
#include "social/teams/TeamSearch.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::Task;

Task<bool> TeamInfoDialog::Display(TeamSummary summary) {
    return ShowForAnswer<bool>("UI/Dialogs/TeamInfoDialog", std::move(summary));
}

Task<void> TeamInfoDialog::Display(std::int64_t teamId) {
    const auto summary = co_await WithLoadingScreen(ServiceLocator::Teams->GetTeamSummary(teamId));
    if (summary)
        co_await Display(*summary);
    else
        co_await AlertDialog::DisplayFailure(Loc::alize("alert_generic_error_header"),
                                             Loc::alize("team_error_no_answer"));
}

void TeamInfoDialog::Describe(platform::Description& d) {
    using Dialog = TeamInfoDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::TeamNameText, &Dialog::MemberCountLabel, &Dialog::TotalScoreLabel, &Dialog::WeeklyHelpsLabel,
           &Dialog::JoinPolicyLabel, &Dialog::MinLevelRequiredLabel, &Dialog::JoinButtonGO, &Dialog::AskJoinButtonGO,
           &Dialog::LeaveButtonGO, &Dialog::EditButton, &Dialog::WaitingLabel, &Dialog::Emblem, &Dialog::OnJoinClicked,
           &Dialog::OnLeaveClicked, &Dialog::OnEditTeamClicked>();
}

void TeamInfoDialog::Show() {
    answer = true;
    Render(GetSubject<TeamSummary>());
    ServiceLocator::Teams->Service().changed.Add(*this, [this] {
        const Team* myTeam = ServiceLocator::Teams->MyTeam();
        Render(myTeam && myTeam->TeamId == shownTeam.TeamId ? myTeam->ToSummary() : shownTeam);
    });
}

void TeamInfoDialog::Render(TeamSummary team) {
    shownTeam = team;
    const GameTeamManager& teams = *ServiceLocator::Teams;
    const bool isMine = teams.MyTeam() && teams.MyTeam()->TeamId == team.TeamId;
    const bool canJoin = teams.CanJoinTeam(team), isOpen = team.JoinPolicy == TeamJoinPolicy::TeamPolicyOpen;
    JoinButtonGO->SetActive(canJoin && isOpen);
    AskJoinButtonGO->SetActive(canJoin && !isOpen);
    const std::string obstacle = DescribeJoinObstacle(team);
    WaitingLabel->node->SetActive(!obstacle.empty());
    WaitingLabel->SetText(obstacle);
    LeaveButtonGO->SetActive(isMine);
    EditButton->SetActive(isMine && teams.MyRole() >= TeamRole::Admin);
    TeamNameText->SetText(EscapeUntrustedText(TeamNameWithoutSuffix(team.TeamName), 40));
    Emblem->LoadEmblem(team.TeamId, team.TeamEmblem, true);
    MemberCountLabel->SetText(Loc::alize("guild_capacity_label", {{"curr", FormatNumber(team.TeamMemberCount)},
                                                                  {"max", FormatNumber(team.TeamMemberCapacity)}}));
    TotalScoreLabel->SetText(FormatNumber(team.TotalProgressionScore));
    WeeklyHelpsLabel->SetText(FormatNumber(team.WeeklyHelps));
    JoinPolicyLabel->SetText(Loc::alize(isOpen ? "guild_join_policy_open" : "guild_join_policy_closed"));
    MinLevelRequiredLabel->SetText(team.MinLevel < 1 ? Loc::alize("guild_join_min_level_any")
                                                     : Loc::alize("guild_join_min_level_plus",
                                                                  {{"levelAmount", FormatNumber(team.MinLevel + 1)}}));
}

Task<void> TeamInfoDialog::Join() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const TeamSummary team = shownTeam;
    if (co_await JoinTeam(team, "team_info")) co_return Close();
    const auto updatedTeam = co_await ServiceLocator::Teams->GetTeamSummary(team.TeamId);
    if (updatedTeam) Render(*updatedTeam);
}

Task<void> TeamInfoDialog::LeaveTeam() {
    const ReentrancyGuard guard(isBusy);
    GameTeamManager& teams = *ServiceLocator::Teams;
    if (!guard || !teams.MyTeam()) co_return;
    const std::string name = EscapeUntrustedText(TeamNameWithoutSuffix(teams.MyTeam()->TeamName), 40);
    // Before leaving, an admin must appoint another one. The last member can always leave, which dissolves the team.
    const bool isAlone = teams.MyTeam()->Roster.size() == 1;
    if (teams.MyRole() == TeamRole::Admin && !isAlone) {
        co_await AlertDialog::Display(Loc::alize("abdication_required_title"),
                                      Loc::alize("abdication_required_body", {{"teamName", name}}));
        co_return;
    }
    const bool hasLeft = co_await ConfirmAndSendTeamRequest(
        {.Header = Loc::alize("guild_leave_confirm_title"),
         .Body = Loc::alize(isAlone ? "guild_leave_confirm_last" : "guild_leave_confirm_body", {{"guildName", name}}),
         .LoadingText = Loc::alize("guild_leaving_loading_screen", {{"guildName", name}})},
        [&teams] { return teams.LeaveTeam(); });
    if (hasLeft) Close();
}

void TeamInfoDialog::OnEditTeamClicked() {
    if (const Team* team = ServiceLocator::Teams->MyTeam()) WrapErrors(CreateEditTeamDialog::Display(*team));
    Close();
}

} // namespace client
