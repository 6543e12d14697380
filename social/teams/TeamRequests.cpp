#include "social/teams/TeamRequests.h"

#include "services/social/teams/TeamManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"

namespace client {

using platform::Task;

std::string DescribeTeamError(int error, bool isJoining) {
    if (isJoining && error == TeamError::AlreadyInTeam) return Loc::alize("team_error_have_one");
    if (isJoining && error == TeamError::NotInTeam) return Loc::alize("team_error_dissolved");
    constexpr std::pair<int, const char*> texts[] = {
        {TeamError::AlreadyInTeam, "team_error_in_team"},
        {TeamError::TeamIsFull, "team_error_full"},
        {TeamError::NotInTeam, "team_error_gone"},
        {TeamError::LeaderCannotLeave, "team_error_leader"},
        {TeamError::LevelTooLow, "team_error_level"},
        {TeamError::NameTooShort, "guild_error_team_name_too_short"},
        {TeamError::NameTooLong, "guild_error_team_name_too_long"},
        {TeamError::NameProfane, "guild_error_team_name_profane"},
        {TeamError::NotAllowed, "team_error_not_allowed"},
        {TeamError::NameChangedTooRecently, "guild_error_team_name_changed_too_frequently"},
    };
    const auto entry = std::ranges::find(texts, error, &std::pair<int, const char*>::first);
    return Loc::alize(entry == std::end(texts) ? "team_error_no_answer" : entry->second);
}

Task<bool> ConfirmAndSendTeamRequest(TeamRequestOptions options, std::function<Task<int>()> sendRequest) {
    if (!options.Header.empty() && !co_await ConfirmDialog::Display(options.Kind, options.Header, options.Body))
        co_return false;
    const int error = options.LoadingText.empty() ? co_await sendRequest()
                                                  : co_await WithLoadingScreen(sendRequest(), options.LoadingText);
    if (error)
        co_await AlertDialog::DisplayFailure(Loc::alize("alert_generic_error_header"),
                                             DescribeTeamError(error, options.IsJoining));
    co_return error == 0;
}

} // namespace client
