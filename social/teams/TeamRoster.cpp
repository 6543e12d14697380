#include "social/teams/TeamRoster.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"
#include "social/teams/EditTeamMemberDialog.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamInfoDialog.h"
#include "social/teams/TeamRequests.h"
#include "state/Resources.h"
#include "ui/Loc.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

namespace {

const char* GetRoleTextKey(TeamRole role) {
    return role == TeamRole::Officer ? "guild_rank_officer" : role >= TeamRole::Admin ? "guild_rank_admin" : nullptr;
}

} // namespace

// --- The row of a member

void TeamMemberCell::Describe(platform::Description& d) {
    using Cell = TeamMemberCell;
    ListCellItem::Describe(d);
    d.Bind<&Cell::RankLabel, &Cell::ScreenName, &Cell::RoleLabel, &Cell::ScoreLabel, &Cell::PlayerProfile,
           &Cell::MyDetails, &Cell::OnlineBadge, &Cell::EditMark, &Cell::OnClick>();
}

void TeamMemberCell::OnNewDataReceived() {
    const auto& data = DataAs<TeamMemberCellData>();
    const bool isMe = data.Member.PlayerId == GameState::Player->record.id();
    const char* role = GetRoleTextKey(data.Member.Role);
    MyDetails->SetActive(isMe);
    RankLabel->SetText(FormatNumber(data.Rank));
    ScreenName->SetText(data.Profile ? GetDisplayName(*data.Profile) : Loc::alize("team_member_unknown"));
    RoleLabel->SetText(role ? Loc::alize(role) : "");
    ScoreLabel->SetText(Loc::alize("team_member_helps", {{"points", FormatNumber(data.ProgressionScore)},
                                                         {"count", FormatNumber(data.Member.WeeklyHelps)}}));
    EditMark->SetActive(EditTeamMemberDialog::CanEdit(data.Member));
    WrapErrors(isMe ? PlayerProfile->InitAsMe() : PlayerProfile->InitAsOther(data.Profile));
    lastUpdate = {};
    OnFrame();
}

void TeamMemberCell::OnFrame() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (!ServiceLocator::Teams || (lastUpdate.count() > 0 && now - lastUpdate < platform::Seconds(1))) return;
    lastUpdate = now;
    const auto room = ServiceLocator::Teams->Service().TeamChat();
    OnlineBadge->SetActive(room && room->IsPlayerOnline(DataAs<TeamMemberCellData>().Member.PlayerId));
}

void TeamMemberCell::OnClick() {
    const auto& data = DataAs<TeamMemberCellData>();
    if (!data.Profile) return;
    if (EditTeamMemberDialog::CanEdit(data.Member))
        WrapErrors(EditTeamMemberDialog::Display(*data.Profile));
    else
        WrapErrors(PlayerCard::Display(*data.Profile));
}

// --- The page of members

void TeamRosterPage::Describe(platform::Description& d) {
    using Page = TeamRosterPage;
    d.Bind<&Page::HasTeamState, &Page::HasNoTeamState, &Page::MyTeamRosterContents, &Page::MemberCountLabel,
           &Page::TeamScoreLabel, &Page::EditPrompt, &Page::OnInfoClicked>();
}

Task<void> TeamRosterPage::BeginRenderMyTeam() {
    if (!std::exchange(isListInitialized, true)) {
        MyTeamRosterContents->Init();
        ServiceLocator::Social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile&) { Render(); });
    }
    const Team* myTeam = ServiceLocator::Teams->MyTeam();
    HasTeamState->SetActive(myTeam);
    HasNoTeamState->SetActive(!myTeam);
    if (!myTeam) co_return;
    const Team team = *myTeam;
    MemberCountLabel->SetText(Loc::alize("guild_roster_label", {{"curr", FormatNumber(int(team.Roster.size()))},
                                                                {"max", FormatNumber(team.MaxCapacity)}}));
    TeamScoreLabel->SetText(FormatNumber(team.TotalProgressionScore));
    EditPrompt->SetActive(std::ranges::any_of(team.Roster, &EditTeamMemberDialog::CanEdit));
    std::vector<std::int64_t> ids;
    for (const TeamMember& member : team.Roster) ids.push_back(member.PlayerId);
    auto profiles = co_await ServiceLocator::Social->LoadPlayerProfiles(ids);
    std::vector<std::shared_ptr<TeamMemberCellData>> members;
    for (const TeamMember& member : team.Roster) {
        const auto row = std::make_shared<TeamMemberCellData>();
        row->Member = member;
        if (const auto found = profiles.find(member.PlayerId); found != profiles.end()) row->Profile = found->second;
        row->ProgressionScore =
            member.PlayerId == GameState::Player->record.id()
                ? game::GetResourceValue(*GameState::Player, game::KnownETs::ScoreCurrency, GameTime::Now())
            : row->Profile ? row->Profile->Smarts()
                           : 0;
        members.push_back(row);
    }
    std::ranges::stable_sort(members, std::ranges::greater(),
                             [](const auto& row) { return std::pair(row->Member.Role, row->ProgressionScore); });
    for (int rank = 0; const auto& row : members) row->Rank = ++rank;
    const float position = MyTeamRosterContents->Scroller->ScrollPosition();
    MyTeamRosterContents->Populate({members.begin(), members.end()});
    MyTeamRosterContents->Scroller->SetScrollPosition(position);
}

void TeamRosterPage::OnInfoClicked() {
    if (const Team* team = ServiceLocator::Teams->MyTeam()) WrapErrors(TeamInfoDialog::Display(team->ToSummary()));
}

// --- Requests to join

void TeamRequestsPage::Describe(platform::Description& d) {
    d.Bind<&TeamRequestsPage::PendingRequestContents, &TeamRequestsPage::HasNoPendingRequestsState>();
}

Task<void> TeamRequestsPage::BeginRender() {
    if (!std::exchange(isListInitialized, true)) PendingRequestContents->Init();
    const Team* team = ServiceLocator::Teams->MyTeam();
    const auto applicants = team ? team->PendingRequests : std::vector<std::int64_t>();
    HasNoPendingRequestsState->SetActive(applicants.empty());
    ListItems rows;
    for (auto& [id, profile] : co_await ServiceLocator::Social->LoadPlayerProfiles(applicants)) {
        const auto row = std::make_shared<PersonRowData>();
        row->CustomText = Loc::alize("guild_join_request", {{"player", GetDisplayName(profile)}});
        row->Info = profile.LevelLocalized();
        row->Profile = std::move(profile);
        row->Primary = {Loc::alize("team_accept"),
                        [this](PlayerProfile chosen) { return AnswerJoinRequest(std::move(chosen), true); }};
        row->Secondary = {"x", [this](PlayerProfile chosen) { return AnswerJoinRequest(std::move(chosen), false); }};
        rows.push_back(row);
    }
    PendingRequestContents->Populate(std::move(rows));
    FitDialogHeight();
}

void TeamRequestsPage::FitDialogHeight() {
    auto* dialog = node->GetUpwards<TeamDialog>();
    if (!dialog || !node->IsActiveInTree()) return;
    const float neededHeight =
        std::max(PendingRequestContents->Scroller->GetScrollView().Content().Size().y,
                 HasNoPendingRequestsState->IsActive() ? HasNoPendingRequestsState->Size().y : 0);
    dialog->ReduceHeight(dialog->GetHeightReduction() + PendingRequestContents->node->Size().y - neededHeight);
}

void TeamRequestsPage::OnDisabled() {
    if (auto* dialog = node->GetUpwards<TeamDialog>()) dialog->ReduceHeight(0);
}

Task<void> TeamRequestsPage::AnswerJoinRequest(PlayerProfile profile, bool isAccepted) {
    TeamManager& teams = ServiceLocator::Teams->Service();
    const std::int64_t id = profile.PlayerId;
    const bool wasSuccessful = co_await ConfirmAndSendTeamRequest({}, [&teams, id, isAccepted] {
        return isAccepted ? teams.ApproveJoinRequest(id) : teams.IgnoreJoinRequests({id});
    });
    if (wasSuccessful) WrapErrors(FlyUpText::PlayGeneric(Loc::alize(isAccepted ? "guild_approved" : "guild_declined")));
}

} // namespace client
