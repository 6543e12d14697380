#pragma once

#include "platform/draw/Text.h"
#include "services/social/teams/Team.h"
#include "ui/BaseDialog.h"

namespace client {

class TeamEmblem;

/// Shows a team, with buttons to join, leave or edit it.
class TeamInfoDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(TeamSummary summary);
    /// Loads the team from the service, then opens the dialog.
    static platform::Task<void> Display(std::int64_t teamId);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void Render(TeamSummary team);
    void OnJoinClicked() { WrapErrors(Join()); }
    void OnLeaveClicked() { WrapErrors(LeaveTeam()); }
    void OnEditTeamClicked();
    platform::Task<void> Join();
    platform::Task<void> LeaveTeam();

    platform::Ref<platform::Text> TeamNameText, MemberCountLabel, TotalScoreLabel, WeeklyHelpsLabel, JoinPolicyLabel,
        MinLevelRequiredLabel, WaitingLabel;
    platform::Ref<platform::Node> JoinButtonGO, AskJoinButtonGO, LeaveButtonGO, EditButton;
    platform::Ref<TeamEmblem> Emblem;
    TeamSummary shownTeam; // the latest data of the team
    bool isBusy = false;
};

} // namespace client
