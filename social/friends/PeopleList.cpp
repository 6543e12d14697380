#include "social/friends/PeopleList.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "app/util/StringUtils.h"
#include "match/lifecycle/GameMatchManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/FriendsListManager.h"
#include "social/friends/InviteFriends.h"
#include "social/friends/PlayerQuestion.h"
#include "social/profile/PlayerCard.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/LivePlayer.h"
#include "state/PlayerStats.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/UntrustedText.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

template <class Params> Task<bool> ShowList(const char* asset, std::shared_ptr<Params> parameters) {
    parameters->AssetName = asset;
    return ShowForAnswer(std::move(parameters));
}

int CountMatchesAgainst(std::int64_t playerId) {
    const auto versus = game::GetVersusStats(GameState::Player->record, playerId);
    return versus ? versus->my_stats().games_played() : 0;
}

/// Returns the hint for a list without rows. Deleted players have no row, so a list of only such players counts as
/// empty.
std::string DescribeEmptyList(const std::vector<std::int64_t>& playerIds, const char* emptyKey) {
    const bool areLoaded = std::ranges::all_of(
        playerIds, [](std::int64_t id) { return ServiceLocator::Social->GetCachedProfile(id) != nullptr; });
    return Loc::alize(areLoaded ? emptyKey : "people_unreachable");
}

void ShowErrorDialog(const char* key) {
    WrapErrors(AlertDialog::DisplayFailure(Loc::alize(game::Embedded, "oops"), Loc::alize(game::Embedded, key)));
}

} // namespace

// --- Rows

void PersonRow::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&PersonRow::playerProfile, &PersonRow::NameLabel, &PersonRow::InfoLabel, &PersonRow::PrimaryButton,
           &PersonRow::PrimaryText, &PersonRow::SecondaryButton, &PersonRow::MoreButton, &PersonRow::More,
           &PersonRow::DestructiveText, &PersonRow::OnPrimaryClicked, &PersonRow::OnSecondaryClicked,
           &PersonRow::OnMoreClicked, &PersonRow::OnDestructiveClicked, &PersonRow::OnViewProfileClicked>();
}

void PersonRow::OnNewDataReceived() {
    const auto& row = DataAs<PersonRowData>();
    WrapErrors(playerProfile->InitAsOther(row.Profile));
    NameLabel->SetText(row.CustomText.empty() ? GetDisplayName(row.Profile) : row.CustomText);
    InfoLabel->SetText(row.Info);
    InfoLabel->node->SetActive(!row.Info.empty());
    PrimaryText->SetText(row.Primary.Text);
    PrimaryButton->SetActive(!row.Primary.Text.empty());
    SecondaryButton->SetActive(!row.Secondary.Text.empty());
    DestructiveText->SetText(row.Destructive.Text);
    MoreButton->SetActive(!row.Destructive.Text.empty());
    More->SetActive(false);
}

void PersonRow::OnDestructiveClicked() {
    More->SetActive(false);
    WrapErrors(Run(&PersonRowData::Destructive));
}

void PersonRow::OnViewProfileClicked() {
    const auto& row = DataAs<PersonRowData>();
    WrapErrors(row.IsFriend ? PlayerVsStatsDialog::Display(row.Profile) : PlayerCard::Display(row.Profile));
}

Task<void> PersonRow::Run(PersonRowData::Action PersonRowData::* action) {
    const auto& row = DataAs<PersonRowData>();
    const auto callback = (row.*action).Run;
    const ReentrancyGuard guard(dynamic_cast<PeopleListView&>(ContainingView()).isBusy);
    if (guard && callback) co_await callback(row.Profile);
}

// --- Lists

void PeopleDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PeopleDialog::Contents, &PeopleDialog::HintText>();
}

void PeopleDialog::Show() {
    AnswerDialog::Show();
    Contents->Init();
    ShowHint("");
}

void PeopleDialog::Populate(ListItems rows) { Contents->Populate(std::move(rows)); }
void PeopleDialog::ShowHint(const std::string& text) {
    HintText->SetText(text);
    HintText->node->SetActive(!text.empty()); // this node also contains the hint's picture
}

// --- The list of friends

struct FriendsListParams : AnswerDialogParams<bool> {
    std::string Source;
};

void FriendsListDialog::Describe(platform::Description& d) {
    PeopleDialog::Describe(d);
    d.Bind<&FriendsListDialog::OnFindPlayerClicked, &FriendsListDialog::OnInviteClicked>();
}

Task<bool> FriendsListDialog::Display(std::string source) {
    auto parameters = std::make_shared<FriendsListParams>();
    parameters->Source = std::move(source);
    co_await ShowList("UI/Dialogs/Friends/FriendsListDialog", std::move(parameters));
    co_return true;
}

void FriendsListDialog::Show() {
    PeopleDialog::Show();
    Stats::Count(StatsAction::friend_list_view_ui, {{StatsProp::source, ParametersAs<FriendsListParams>().Source}});
    if (ServiceLocator::Social)
        ServiceLocator::Social->OnOtherProfileUpdated.Add(*this,
                                                          [this](const PlayerProfile&) { WrapErrors(Render()); });
    WrapErrors(Render());
}

Task<void> FriendsListDialog::Render() {
    ListItems rows;
    for (PlayerProfile& profile : co_await ServiceLocator::FriendsListManager->LoadAllFriendsProfiles()) {
        const auto row = std::make_shared<PersonRowData>();
        row->Info =
            Loc::alize("friends_list_matches", {{"number", FormatNumber(CountMatchesAgainst(profile.PlayerId))}});
        const bool isBlocked = OnlineMatches() && OnlineMatches()->Service().IsBlocked(profile.PlayerId);
        row->Profile = std::move(profile);
        row->IsFriend = true;
        if (isBlocked) // offer to unblock, because the service refuses matches with blocked players
            row->Primary = {Loc::alize("unblock"), [this](PlayerProfile chosen) { return Unblock(std::move(chosen)); }};
        else
            row->Primary = {Loc::alize("home_play"), [this](PlayerProfile chosen) { return Play(std::move(chosen)); }};
        row->Destructive = {Loc::alize("friends_list_remove"),
                            [this](PlayerProfile chosen) { return Remove(std::move(chosen)); }};
        rows.push_back(row);
    }
    const auto friendIds = ServiceLocator::Social ? ServiceLocator::Social->Friends() : std::vector<std::int64_t>();
    ShowHint(!rows.empty() ? "" : DescribeEmptyList(friendIds, "friends_list_empty"));
    Populate(std::move(rows));
}

Task<void> FriendsListDialog::Play(PlayerProfile profile) {
    if (co_await ServiceLocator::FriendsListManager->StartMatchWithFriend(std::move(profile), "friends_list_ui"))
        Close();
}

Task<void> FriendsListDialog::Unblock(PlayerProfile profile) {
    if (co_await UnblockPlayer(std::move(profile))) co_await Render();
}

Task<void> FriendsListDialog::Remove(PlayerProfile profile) {
    Stats::Count(StatsAction::friend_list_remove_friend, {{StatsProp::type, profile.IsBot ? "bot" : "human"}});
    const std::string name = GetDisplayName(profile);
    const bool isSure =
        co_await PlayerQuestionDialog::Display({.Profile = profile,
                                                .Header = Loc::alize("friends_list_remove_title", {{"name", name}}),
                                                .Body = Loc::alize("friends_list_remove_desc"),
                                                .Yes = Loc::alize("friends_list_remove"),
                                                .IsWarning = true});
    if (isSure && co_await ServiceLocator::FriendsListManager->TryRemoveFriend(profile.PlayerId)) co_await Render();
}

Task<void> FriendsListDialog::FindPlayer() {
    if (co_await FriendsListSearchDialog::Display())
        Close();
    else
        co_await Render();
}

void FriendsListDialog::OnInviteClicked() { WrapErrors(InviteFriends("friends_list")); }

// --- The search by name

void FriendsListSearchDialog::Describe(platform::Description& d) {
    PeopleDialog::Describe(d);
    d.Bind<&FriendsListSearchDialog::SearchInput, &FriendsListSearchDialog::OnSearchClicked>();
}

Task<bool> FriendsListSearchDialog::Display() {
    return ShowList("UI/Dialogs/Friends/FriendsListSearchDialog", std::make_shared<AnswerDialogParams<bool>>());
}

void FriendsListSearchDialog::Show() {
    PeopleDialog::Show();
    ShowHint(Loc::alize("player_search_start"));
    SearchInput->submitted.Add(*this, [this](const std::string&) { OnSearchClicked(); });
}

void FriendsListSearchDialog::OnSearchClicked() {
    const std::string term(Trim(SearchInput->GetText()));
    const char* errorKey = FindSearchError(term);
    ShowHint(errorKey ? Loc::alize(errorKey) : "");
    if (!errorKey) WrapErrors(BeginSearch(term));
}

Task<void> FriendsListSearchDialog::BeginSearch(std::string term) {
    const int searchNumber = ++latestSearchNumber;
    const auto response = co_await ServiceLocator::Social->SearchForPlayers(std::move(term));
    if (searchNumber != latestSearchNumber) co_return;
    auto foundPlayers = response.value_or(std::vector<PlayerProfile>());
    std::ranges::stable_sort(foundPlayers, std::ranges::greater(), &PlayerProfile::Relevancy);
    ListItems rows;
    for (PlayerProfile& profile : foundPlayers) {
        if (profile.IsDeleted || profile.IsMe()) continue;
        const auto row = std::make_shared<PersonRowData>();
        const bool isFriend = ServiceLocator::FriendsListManager->IsPlayerFriend(profile.PlayerId);
        row->Info = isFriend ? Loc::alize("player_row_friend") : DescribeSuffixAndLevel(profile);
        row->Profile = std::move(profile);
        if (isFriend)
            row->Primary = {Loc::alize("home_play"), [this](PlayerProfile chosen) { return Play(std::move(chosen)); }};
        else
            row->Primary = {Loc::alize("friends_list_add"),
                            [this](PlayerProfile chosen) { return Add(std::move(chosen)); }};
        rows.push_back(row);
    }
    if (rows.empty()) ShowHint(Loc::alize(response ? "player_search_none_found" : "account_no_answer"));
    Populate(std::move(rows));
}

Task<void> FriendsListSearchDialog::Add(PlayerProfile profile) {
    if (co_await ServiceLocator::FriendsListManager->TryAddNewFriend(profile.PlayerId, "search", true))
        CloseWith(true);
    else
        OnSearchClicked(); // searches again, so that the row of a new friend offers a match
}

Task<void> FriendsListSearchDialog::Play(PlayerProfile profile) {
    if (co_await ServiceLocator::FriendsListManager->StartMatchWithFriend(std::move(profile), "search"))
        CloseWith(true);
}

// --- Blocked players

Task<bool> BlockedPlayersDialog::Display() {
    co_await ShowList("UI/Dialogs/BlockedPlayersListDialog", std::make_shared<AnswerDialogParams<bool>>());
    co_return true;
}

void BlockedPlayersDialog::Show() {
    PeopleDialog::Show();
    WrapErrors(BeginRenderBlockList());
}

Task<void> BlockedPlayersDialog::BeginRenderBlockList() {
    const auto* matches = OnlineMatches();
    const auto blocked =
        matches && matches->Service().Me() ? matches->Service().Me()->BlockedPlayers : std::vector<std::int64_t>();
    ListItems rows;
    for (auto& [id, profile] : co_await ServiceLocator::Social->LoadPlayerProfiles(blocked)) {
        if (profile.IsDeleted) continue;
        const auto row = std::make_shared<PersonRowData>();
        const std::string fullName = EscapeUntrustedText(profile.ScreenName, 40);
        // Shows the full name as well, since it ends in a number that distinguishes players with the same name.
        if (fullName != GetDisplayName(profile)) row->Info = fullName;
        row->Profile = profile;
        row->Primary = {Loc::alize("unblock"),
                        [this](PlayerProfile chosen) { return BeginUnblock(std::move(chosen)); }};
        rows.push_back(row);
    }
    ShowHint(!rows.empty() ? "" : DescribeEmptyList(blocked, "blocked_players_none"));
    Populate(std::move(rows));
}

static DetachedTask<bool> SetBlocked(std::int64_t playerId, bool isBlocked) {
    auto* matches = OnlineMatches();
    if (!matches) co_return false;
    const MatchResponse response = co_await WithLoadingScreen(matches->Service().UpdateBlockList(playerId, isBlocked));
    if (!response.Successful) ShowErrorDialog("block_failed");
    if (response.Successful && isBlocked)
        // Reloads the matches, because the service has ended the blocked player's challenges.
        WrapErrors(matches->Service().RefreshMatches(false));
    co_return response.Successful;
}

Task<void> BlockedPlayersDialog::BeginUnblock(PlayerProfile profile) {
    if (co_await UnblockPlayer(std::move(profile))) co_await BeginRenderBlockList();
}

DetachedTask<bool> UnblockPlayer(PlayerProfile profile) {
    const std::string name = EscapeUntrustedText(profile.ScreenName, 40);
    const bool isSure = co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, Loc::alize("unblock_header"),
                                                        Loc::alize("unblock_body", {{"name", name}}), {}, {}, true);
    if (!isSure) co_return false;
    co_return co_await SetBlocked(profile.PlayerId, false);
}

DetachedTask<bool> BlockPlayer(PlayerProfile profile) {
    const std::string name = GetDisplayName(profile);
    const bool isSure =
        co_await PlayerQuestionDialog::Display({.Profile = profile,
                                                .Header = Loc::alize("block_confirm_header", {{"name", name}}),
                                                .Body = Loc::alize("block_confirm_description", {{"name", name}}),
                                                .Yes = Loc::alize("block_player"),
                                                .IsWarning = true});
    if (!isSure) co_return false;
    co_return co_await SetBlocked(profile.PlayerId, true);
}

} // namespace client
