#include "social/teams/EditTeamMemberDialog.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamRequests.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::Task;

namespace {

std::string TeamName() {
    const Team* team = ServiceLocator::Teams->MyTeam();
    return team ? EscapeUntrustedText(TeamNameWithoutSuffix(team->TeamName), 40) : "";
}

/// Whether the player can make this member the team's leader. A bot can become leader only if the team has no other
/// human members, because a bot never makes another member the leader.
bool CanBecomeLeader(const PlayerProfile& member) {
    const SocialManager& social = *ServiceLocator::Social;
    const auto isOtherHuman = [&](const TeamMember& other) {
        // `TeamMember` does not tell whether the member is a bot, but the profile does.
        const PlayerProfile* profile = social.GetCachedProfile(other.PlayerId);
        return other.PlayerId != social.Me().PlayerId && profile && !profile->IsBot;
    };
    return !member.IsBot || std::ranges::none_of(ServiceLocator::Teams->MyTeam()->Roster, isOtherHuman);
}

} // namespace

/// Whether the player can remove this member from the team. Only officers and the leader can do so, and only if the
/// member's role is lower than theirs.
bool EditTeamMemberDialog::CanEdit(const TeamMember& member) {
    const GameTeamManager& teams = *ServiceLocator::Teams;
    return teams.CurrentPlayerIsAtLeastOfficer() && member.Role < teams.MyRole();
}

Task<bool> EditTeamMemberDialog::Display(PlayerProfile profile) {
    return ShowForAnswer<bool>("UI/Dialogs/EditTeamMemberDialog", std::move(profile));
}

void EditTeamMemberDialog::Describe(platform::Description& d) {
    using Dialog = EditTeamMemberDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::ScreenNameText, &Dialog::LevelLabel, &Dialog::WordsPlayedLabel, &Dialog::LastSeenLabel,
           &Dialog::ScoreText, &Dialog::Picture, &Dialog::MakeLeaderButton, &Dialog::KickButton,
           &Dialog::OnOpenStatsClicked, &Dialog::OnMakeLeaderClicked, &Dialog::OnKickPlayerClicked>();
}

void EditTeamMemberDialog::Show() {
    PlayerProfile profile = GetSubject<PlayerProfile>();
    ScreenNameText->SetText(GetDisplayName(profile));
    LevelLabel->SetText(profile.LevelLocalized());
    LastSeenLabel->SetText(profile.LastSeenLocalized());
    WordsPlayedLabel->SetText(profile.WordsPlayedLocalized());
    ScoreText->SetText(FormatNumber(profile.Smarts()));
    WrapErrors(Picture->InitAsOther(profile));
    MakeLeaderButton->SetActive(ServiceLocator::Teams->MyRole() >= TeamRole::Admin && CanBecomeLeader(profile));
}

void EditTeamMemberDialog::OnOpenStatsClicked() {
    WrapErrors(PlayerCard::Display(GetSubject<PlayerProfile>()));
    Close();
}

Task<void> EditTeamMemberDialog::BeginMakeLeader() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    TeamManager& teams = ServiceLocator::Teams->Service();
    const std::int64_t id = GetSubject<PlayerProfile>().PlayerId;
    const std::string name = GetDisplayName(GetSubject<PlayerProfile>());
    const bool wasSuccessful = co_await ConfirmAndSendTeamRequest(
        {.Header = Loc::alize("abdicate_header"),
         .Body = Loc::alize("abdicate_body", {{"playerName", name}, {"teamName", TeamName()}}),
         .Kind = ConfirmDisposition::Warning,
         .LoadingText = Loc::alize("abdicate_loading_screen")},
        [&teams, id] { return teams.AbdicateLeadershipTo(id); });
    if (wasSuccessful) CloseWith(true);
}

Task<void> EditTeamMemberDialog::BeginKickPlayer() {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    TeamManager& teams = ServiceLocator::Teams->Service();
    const std::int64_t id = GetSubject<PlayerProfile>().PlayerId;
    const std::string name = GetDisplayName(GetSubject<PlayerProfile>());
    const bool wasSuccessful = co_await ConfirmAndSendTeamRequest(
        {.Header = Loc::alize("kick_player_header", {{"playerName", name}}),
         .Body = Loc::alize("kick_player_body", {{"playerName", name}, {"teamName", TeamName()}}),
         .Kind = ConfirmDisposition::Warning,
         .LoadingText = Loc::alize("kick_player_loading_screen")},
        [&teams, id] { return teams.KickPlayer(id); });
    if (wasSuccessful) CloseWith(true);
}

} // namespace client
