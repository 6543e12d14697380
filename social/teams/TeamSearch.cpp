#include "social/teams/TeamSearch.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "social/teams/CreateEditTeamDialog.h"
#include "social/teams/GameTeamManager.h"
#include "social/teams/TeamEmblem.h"
#include "social/teams/TeamInfoDialog.h"
#include "social/teams/TeamRequests.h"
#include "state/Levels.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

using platform::Task;

Task<bool> JoinTeam(TeamSummary team, std::string source) {
    const std::string name = EscapeUntrustedText(TeamNameWithoutSuffix(team.TeamName), 40);
    GameTeamManager& teams = *ServiceLocator::Teams;
    const bool wasSuccessful = co_await ConfirmAndSendTeamRequest(
        {.LoadingText = Loc::alize("guild_join_loading_screen", {{"teamName", name}}), .IsJoining = true},
        [&teams, team, source] { return teams.JoinTeam(team, source); });
    if (!wasSuccessful) co_return false;
    const bool isMember = teams.MyTeam() && teams.MyTeam()->TeamId == team.TeamId;
    if (isMember) PlayClip("LevelComplete");
    WrapErrors(FlyUpText::PlayGeneric(isMember ? Loc::alize("guild_join_splash", {{"guildName", name}})
                                               : Loc::alize("team_asked")));
    co_return isMember;
}

std::string DescribeJoinObstacle(const TeamSummary& team) {
    const Team* myTeam = ServiceLocator::Teams->MyTeam();
    if (ServiceLocator::Teams->CanJoinTeam(team) || (myTeam && myTeam->TeamId == team.TeamId)) return "";
    if (team.IsAwaiting) return Loc::alize("team_waiting");
    if (team.TeamMemberCount >= team.TeamMemberCapacity) return Loc::alize("team_full");
    if (game::PlayerLevel(*GameState::Player) <= team.MinLevel)
        return Loc::alize("guild_join_min_level_plus", {{"levelAmount", FormatNumber(team.MinLevel + 1)}});
    return Loc::alize(myTeam ? "team_leave_first" : "team_full");
}

// --- The row of a team

void TeamCell::Describe(platform::Description& d) {
    using Cell = TeamCell;
    ListCellItem::Describe(d);
    d.Bind<&Cell::TeamName, &Cell::MemberCapacityLabel, &Cell::StateLabel, &Cell::OpenJoinButton,
           &Cell::ApprovalNeededButton, &Cell::Emblem, &Cell::OnClick, &Cell::OnJoinClicked>();
}

void TeamCell::OnNewDataReceived() {
    const TeamSummary& team = DataAs<TeamCellData>().Summary;
    const bool canJoin = ServiceLocator::Teams->CanJoinTeam(team),
               needsApproval = team.JoinPolicy != TeamJoinPolicy::TeamPolicyOpen;
    TeamName->SetText(EscapeUntrustedText(TeamNameWithoutSuffix(team.TeamName), 40));
    MemberCapacityLabel->SetText(Loc::alize("guild_roster_label", {{"curr", FormatNumber(team.TeamMemberCount)},
                                                                   {"max", FormatNumber(team.TeamMemberCapacity)}}));
    Emblem->LoadEmblem(team.TeamId, team.TeamEmblem, true);
    OpenJoinButton->SetActive(canJoin && !needsApproval);
    ApprovalNeededButton->SetActive(canJoin && needsApproval);
    // Shows why the player cannot join the team. For a player who already has a team, the reason is the same in all
    // rows, so only TeamInfoDialog shows it.
    StateLabel->SetText(ServiceLocator::Teams->MyTeam() ? "" : DescribeJoinObstacle(team));
}

void TeamCell::OnClick() { WrapErrors(ShowTeamInfo()); }

Task<void> TeamCell::ShowTeamInfo() {
    co_await TeamInfoDialog::Display(DataAs<TeamCellData>().Summary);
    // Updates the rows, because the player may have asked to join the team.
    node->GetUpwards<TeamSearchPage>()->Render();
}

void TeamCell::OnJoinClicked() { WrapErrors(Join()); }

Task<void> TeamCell::Join() {
    const ReentrancyGuard guard(isBusy);
    if (!guard || co_await JoinTeam(DataAs<TeamCellData>().Summary, "search")) co_return;
    node->GetUpwards<TeamSearchPage>()->Render();
}

// --- The search page

void TeamSearchPage::Describe(platform::Description& d) {
    using Page = TeamSearchPage;
    d.Bind<&Page::SearchContents, &Page::SearchInput, &Page::SearchErrorText, &Page::SearchLoadingScreen,
           &Page::RecommendationsLabel, &Page::createButton, &Page::OnSearchClicked, &Page::CreateTeamClicked>();
}

void TeamSearchPage::OnCreated() {
    SearchContents->Init();
    SearchInput->submitted.Add(*this, [this](const std::string&) { OnSearchClicked(); });
    if (ServiceLocator::Teams)
        ServiceLocator::Teams->Service().changed.Add(*this, &TeamSearchPage::ClearSearchIfTeamChanged);
}

void TeamSearchPage::ClearSearchIfTeamChanged() {
    const bool hasTeam = ServiceLocator::Teams->MyTeam();
    if (std::exchange(hadTeam, hasTeam) == hasTeam) return;
    shownTerm.reset();
    SearchInput->SetText("");
}

void TeamSearchPage::Render() {
    ClearSearchIfTeamChanged();
    const bool hasTeam = ServiceLocator::Teams->MyTeam();
    const std::string term = shownTerm.value_or("");
    createButton->SetActive(!hasTeam);
    RecommendationsLabel->SetActive(!hasTeam && term.empty());
    if (!hasTeam || !term.empty()) return WrapErrors(LoadResults(term));
    SearchContents->Populate({});
    SearchErrorText->SetText(Loc::alize("guild_search_error_empty"));
}

void TeamSearchPage::CreateTeamClicked() { WrapErrors(CreateEditTeamDialog::Display({})); }

void TeamSearchPage::OnSearchClicked() {
    RecommendationsLabel->SetActive(false);
    const std::string term(Trim(SearchInput->GetText()));
    // Used only to check whether the term is valid. This page shows error texts of its own.
    const char* errorKey = FindSearchError(term);
    if (!errorKey) return WrapErrors(LoadResults(term));
    ++latestSearch;
    shownTerm.reset();
    SearchLoadingScreen->SetActive(false);
    SearchContents->Populate({});
    SearchErrorText->SetText(Loc::alize(term.empty() ? "guild_search_error_empty" : "guild_search_error_too_short"));
}

Task<void> TeamSearchPage::LoadResults(std::string term) {
    const int searchNumber = ++latestSearch;
    if (shownTerm != term) {
        SearchErrorText->SetText("");
        SearchContents->Populate({});
        SearchLoadingScreen->SetActive(true);
    }
    GameTeamManager& teams = *ServiceLocator::Teams;
    const auto teamsFound = co_await (term.empty() ? teams.Recommend() : teams.Search(term));
    if (searchNumber != latestSearch) co_return; // the player has started another search meanwhile
    shownTerm = term;
    ShowResults(teamsFound);
}

void TeamSearchPage::ShowResults(TeamManager::Summaries found) {
    SearchLoadingScreen->SetActive(false);
    ListItems rows;
    for (const TeamSummary& summary : found.value_or(std::vector<TeamSummary>())) {
        const auto row = std::make_shared<TeamCellData>();
        row->Summary = summary;
        rows.push_back(row);
    }
    SearchErrorText->SetText(!found         ? Loc::alize("team_error_no_answer")
                             : rows.empty() ? Loc::alize("guild_search_no_teams_found")
                                            : "");
    // Keeps the scroll position, because the player may only have repeated the last search.
    const float position = SearchContents->Scroller->ScrollPosition();
    SearchContents->Populate(std::move(rows));
    SearchContents->Scroller->SetScrollPosition(position);
}

} // namespace client
