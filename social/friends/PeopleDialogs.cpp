#include "social/friends/PeopleDialogs.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/StringUtils.h"
#include "app/util/Unicode.h"
#include "lobby/help/Help.h"
#include "match/lifecycle/GameMatchManager.h"
#include "services/social/matches/MatchManager.h"
#include "services/social/SocialManager.h"
#include "social/friends/FriendDialogs.h"
#include "social/friends/FriendsListManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/LivePlayer.h"
#include "ui/Payment.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Errand;
using platform::Task;

namespace {

FriendsListManager& Friends() { return *ServiceLocator::FriendsListManager; }

std::shared_ptr<PersonData> MakeRow(PlayerProfile profile, std::string note, std::string doKey) {
    auto row = std::make_shared<PersonData>();
    row->Profile = std::move(profile);
    row->Note = std::move(note);
    row->DoKey = std::move(doKey);
    return row;
}

std::string MatchesTogether(std::int64_t playerId) {
    const auto& all = GameState::Player->record.versus_stats();
    const auto found = all.find(playerId);
    const int played = found == all.end() ? 0 : found->second.my_stats().games_played();
    return Loc::alize("friends_matches_together", {{"count", std::to_string(played)}});
}

/// Whatever came of it, the list stays.
Task<bool> AndStay(Task<bool> answer) {
    co_await answer;
    co_return false;
}

Task<bool> ShowPeople(const char* layout) {
    auto parameters = std::make_shared<AnswerDialogParams<bool>>();
    parameters->AssetName = layout;
    return ShowForAnswer(std::move(parameters));
}

} // namespace

// --- One of them

void PersonCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&PersonCell::PlayerProfile, &PersonCell::NameText, &PersonCell::NoteText, &PersonCell::DoText,
           &PersonCell::RemoveButton, &PersonCell::OnDoClicked, &PersonCell::OnRemoveClicked>();
}

void PersonCell::OnNewDataReceived() {
    const auto& person = DataAs<PersonData>();
    WrapErrors(PlayerProfile->InitAsOther(person.Profile));
    NameText->SetText(GetDisplayName(person.Profile));
    NoteText->SetText(person.Note);
    DoText->SetText(Loc::alize(person.DoKey));
    RemoveButton->SetActive(bool(person.Remove));
}

// --- The list

void PeopleDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PeopleDialog::Contents, &PeopleDialog::EmptyListContainer>();
}

void PeopleDialog::Show() {
    Contents->Init();
    EmptyListContainer->SetActive(false);
    WrapErrors(Render());
}

Task<void> PeopleDialog::Render() {
    ListItems people = co_await Load();
    EmptyListContainer->SetActive(people.empty());
    Contents->Populate(std::move(people));
}

Errand<void> PeopleDialog::Await(Task<bool> leadsAway) {
    const BusyScope busy(isBusy);
    if (!busy) co_return;
    const bool isLeaving = co_await leadsAway;
    if (!node) co_return;
    if (isLeaving)
        CloseWith(true);
    else
        co_await Render();
}

// --- Friends

Task<bool> FriendsListDialog::Display(std::string source) {
    Stats::Count(StatsAction::friend_list_view_ui, {{StatsProp::source, source}});
    return ShowPeople("UI/Dialogs/Friends/FriendsListDialog");
}

void FriendsListDialog::Describe(platform::Description& d) {
    PeopleDialog::Describe(d);
    d.Bind<&FriendsListDialog::OnFindPlayerClicked, &FriendsListDialog::OnInviteClicked>();
}

Task<ListItems> FriendsListDialog::Load() {
    ListItems rows;
    for (PlayerProfile& profile : co_await Friends().LoadAllFriends()) {
        const std::string note = MatchesTogether(profile.PlayerId);
        const auto row = MakeRow(std::move(profile), note, "friends_play");
        row->Do = [this](const PersonData& person) {
            if (!isBusy) Run(Friends().StartMatchWithFriend(person.Profile, "friends_list_ui"));
        };
        row->Remove = [this](const PersonData& person) {
            if (!isBusy) Run(AndStay(AskToRemoveFriend(person.Profile)));
        };
        rows.push_back(row);
    }
    co_return rows;
}

void FriendsListDialog::OnFindPlayerClicked() {
    if (!isBusy) Run(FriendsListSearchDialog::Display());
}
void FriendsListDialog::OnInviteClicked() { WrapErrors(InviteFriends("friends_list")); }

// --- Others

Task<bool> FriendsListSearchDialog::Display() { return ShowPeople("UI/Dialogs/Friends/FriendsListSearchDialog"); }

void FriendsListSearchDialog::Describe(platform::Description& d) {
    using Dialog = FriendsListSearchDialog;
    PeopleDialog::Describe(d);
    d.Bind<&Dialog::SearchInput, &Dialog::SearchErrorText, &Dialog::OnSearchClicked>();
}

void FriendsListSearchDialog::Show() {
    Contents->Init();
    EmptyListContainer->SetActive(false);
    SearchErrorText->SetText("");
    SearchInput->submitted.Add(*this, [this](const std::string&) { OnSearchClicked(); });
}

void FriendsListSearchDialog::OnSearchClicked() {
    constexpr std::size_t shortestTerm = 3;
    term = Trim(SearchInput->GetText());
    const char* fault = term.empty()                          ? "player_search_error_empty"
                        : ToUtf16(term).size() < shortestTerm ? "player_search_error_too_short"
                                                              : nullptr;
    SearchErrorText->SetText(fault ? Loc::alize(fault) : "");
    if (!fault && !isBusy) WrapErrors(Render());
}

Task<ListItems> FriendsListSearchDialog::Load() {
    auto found = co_await ServiceLocator::Social->SearchForPlayers(term);
    std::ranges::stable_sort(found, std::ranges::greater(), &PlayerProfile::Relevancy);
    ListItems rows;
    for (PlayerProfile& profile : found) {
        if (profile.IsDeleted || profile.IsMe()) continue;
        const bool isFriend = FriendsListManager::IsPlayerFriend(profile.PlayerId);
        const std::string note = profile.LevelLocalized();
        const auto row = MakeRow(std::move(profile), note, isFriend ? "friends_play" : "friends_add");
        row->Do = [this, isFriend](const PersonData& person) {
            if (isBusy) return;
            Run(isFriend ? Friends().StartMatchWithFriend(person.Profile, "search")
                         : Friends().TryAddNewFriend(person.Profile.PlayerId, "search", true));
        };
        rows.push_back(row);
    }
    co_return rows;
}

// --- Blocked

Task<bool> BlockedPlayersDialog::Display() { return ShowPeople("UI/Dialogs/BlockedPlayersListDialog"); }

Task<ListItems> BlockedPlayersDialog::Load() {
    const auto& me = OnlineMatches()->Service().Me();
    const auto blocked = me ? me->BlockedPlayers : std::vector<std::int64_t>();
    ListItems rows;
    for (auto& [id, profile] : co_await ServiceLocator::Social->LoadPlayerProfiles(blocked)) {
        if (profile.IsDeleted) continue;
        const auto row = MakeRow(std::move(profile), "", "unblock_yes");
        row->Do = [this](const PersonData& person) {
            if (!isBusy) Run(AndStay(AskToUnblock(person.Profile)));
        };
        rows.push_back(row);
    }
    co_return rows;
}

} // namespace client
