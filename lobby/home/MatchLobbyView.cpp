#include "lobby/home/MatchLobbyView.h"

#include "analytics/Stats.h"
#include "app/ExperimentNames.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/net/ServiceClient.h"
#include "app/ServiceLocator.h"
#include "app/util/Lists.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lobby/OfferedMatches.h"
#include "match/practice/PracticeCommands.h"
#include "match/practice/PracticeStarter.h"
#include "match/records/MatchResult.h"
#include "match/rules/WackyMode.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/input/Input.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/places/HomeCards.h"

namespace client {

using platform::Description;
using platform::Seconds;
using platform::Task;

namespace {

struct MatchListHeaderData : ListCellData {
    explicit MatchListHeaderData(std::string text) : Text(std::move(text)) {}
    std::string Subject() const override { return Text; }
    std::string Text;
    std::function<void()> Clear; ///< clears the matches below this header; empty if they cannot be cleared
};

struct MatchListEntryData : ListCellData {
    std::string Subject() const override { return fmt::format("{}", fmt::join(Layouts, " ")); }
    std::vector<std::string> Layouts; ///< the layouts of the entries that share this row
};
/// A row for small entries that are not matches, such as inviting a friend. It is less tall than the other rows.
struct MatchListCompactRowData : MatchListEntryData {};

struct MatchListEmptyData : ListCellData {
    std::string Subject() const override { return "empty"; }
};
struct MatchListWelcomeData : ListCellData {
    std::string Subject() const override { return "welcome"; }
};

constexpr Seconds reloadPeriod(60);
constexpr float pullToRefreshOffset = -300; // in layout units; pulling the list down further than this refreshes it

Seconds RealTime() { return platform::MainLoop::Get().RealTime(); }

MatchList ListAllMatches() {
    std::vector<Match> matches = PracticeStarter::FindAll();
    if (OnlineMatches())
        for (const auto& [id, match] : OnlineMatches()->AllMatches()) matches.push_back(match);
    std::set<std::string> openedResults;
    for (const Match& match : matches)
        if (!IsResultUnrecorded(match)) openedResults.insert(match.UniqueId);
    const auto event = WackyMode::GetActiveEventInstance();
    return ListMatches(std::move(matches), openedResults, event ? event->UniqueId : 0, UnixNow());
}

} // namespace

void MatchLobbyView::Describe(Description& d) { d.Bind<&MatchLobbyView::MatchListView>(); }

void MatchLobbyView::Init(OpenMatch open) {
    openMatch = std::move(open);
    MatchListView->RegisterCell<MatchListHeaderData, MatchListHeader>();
    MatchListView->RegisterCell<MatchListEntryData, MatchListEntry>();
    MatchListView->RegisterCell<MatchListCompactRowData, MatchListCompactRow>();
    MatchListView->RegisterCell<MatchListEmptyData, MatchListEmpty>();
    MatchListView->RegisterCell<MatchListWelcomeData, MatchListWelcome>();
    MatchListView->RegisterCell<MatchItemData, MatchListItem>();
    MatchListView->RegisterCell<NewBotMatchItemData, NewBotMatchLobbyItem>();
    MatchListView->RegisterCell<ChallengeMatchItemData, ChallengeOfTheDayLobbyItem>();
    MatchListView->Init();
    HomeEntries::Get().changed.Add(*this, [this] {
        if (entries != HomeEntries::Get().FindAllVisible<MatchListRow>()) WrapErrors(ReloadNextFrame());
    });
    if (ServiceLocator::Social)
        ServiceLocator::Social->OnOtherProfileUpdated.Add(
            *this, [this](const PlayerProfile&) { WrapErrors(ReloadNextFrame()); });
    if (!ServiceLocator::Matches) return;
    ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match&) { WrapErrors(ReloadNextFrame()); });
}

void MatchLobbyView::AddEntry(ListItems& rows, MatchListRow place) {
    const HomeEntry* entry = HomeEntries::Get().FindVisible(place);
    if (!entry) return;
    const auto row = std::make_shared<MatchListEntryData>();
    row->Layouts = {entry->layout};
    rows.push_back(row);
}

void MatchLobbyView::AddCompactRow(ListItems& rows, std::initializer_list<MatchListRow> places) {
    const auto compactRow = std::make_shared<MatchListCompactRowData>();
    for (const MatchListRow place : places)
        if (const HomeEntry* entry = HomeEntries::Get().FindVisible(place))
            compactRow->Layouts.push_back(entry->layout);
    if (!compactRow->Layouts.empty()) rows.push_back(compactRow);
}

void MatchLobbyView::AddRows(ListItems& rows, const std::vector<Match>& matches, std::string headerKey,
                             bool canBeCleared) {
    if (matches.empty()) return;
    if (!headerKey.empty()) {
        const auto header = std::make_shared<MatchListHeaderData>(Loc::alize(headerKey));
        if (canBeCleared) header->Clear = [this] { WrapErrors(BeginClearMatches()); };
        rows.push_back(header);
    }
    for (const Match& match : matches) {
        const auto row = std::make_shared<MatchItemData>();
        row->MatchInfo = match;
        row->Open = openMatch;
        row->OpenMenuMatchId = openMenuMatchId;
        rows.push_back(row);
    }
}

/// Reports to HomeCards which features have both a card in the carousel and a row in the match list.
void MatchLobbyView::UpdateListedCards(const ListItems& rows) {
    constexpr std::pair<MatchListRow, HomeCard> cardsByRow[] = {
        {MatchListRow::Missions, HomeCard::Missions},       {MatchListRow::Wordly, HomeCard::Wordly},
        {MatchListRow::Survivor, HomeCard::Survivor},       {MatchListRow::PickPrize, HomeCard::PickPrize},
        {MatchListRow::SoloPuzzle, HomeCard::SoloPuzzle},   {MatchListRow::WackyMode, HomeCard::WackyMode},
        {MatchListRow::MiniGame, HomeCard::LetterChallenge}};
    std::set<HomeCard> listed;
    for (const auto& [place, card] : cardsByRow)
        if (const HomeEntry* entry = HomeEntries::Get().FindVisible(place))
            for (const auto& row : rows)
                if (const auto* entryData = dynamic_cast<const MatchListEntryData*>(row.get());
                    entryData && Contains(entryData->Layouts, entry->layout))
                    listed.insert(card);
    HomeCards::Get().SetCardsInMatchList(std::move(listed));
}

/// Returns the rows of the match list that suggest new matches and other games. `myTurns` is the number of matches in
/// which it is the player's turn.
ListItems MatchLobbyView::ListSuggestions(int myTurns) const {
    ListItems suggested = SuggestBotMatches(myTurns);
    const bool hasSuggestions = !suggested.empty();
    // Always listed, because the themed match ends today and has no other entry on the home screen.
    AddEntry(suggested, MatchListRow::ThemedMatch);
    ListItems candidates;
    for (int place = int(MatchListRow::Wordly); place < int(MatchListRow::Teasers); ++place)
        if (MatchListRow(place) != MatchListRow::ThemedMatch) AddEntry(candidates, MatchListRow(place));
    if (OnlineMatches() && !hasSuggestions) std::ranges::copy(MakeBotMatchRows("", ""), std::back_inserter(candidates));
    if (GetExperimentVariant(ExperimentNames::QuickHit19) > 0)
        std::ranges::copy(ChooseOffers(std::move(candidates), myTurns + int(suggested.size()),
                                       GameState::Player->record.session_count()),
                          std::back_inserter(suggested));
    return suggested;
}

void MatchLobbyView::ReloadMatches() {
    lastRefreshTime = RealTime();
    isOutdated = false;
    const MatchList list = ListAllMatches();
    const bool hasUnfinishedMatch = HomeEntries::Get().FindVisible(MatchListRow::UnfinishedMatch);
    activeMatchCount = int(list.myTurn.size() + list.waiting.size()) + hasUnfinishedMatch;
    entries = HomeEntries::Get().FindAllVisible<MatchListRow>();
    const bool hasHeaders = GetExperimentVariant(ExperimentNames::LobbyUi01) == 0;
    ListItems rows;
    AddEntry(rows, MatchListRow::Offline);
    const bool canConnect = HomeEntries::Get().FindVisible(MatchListRow::SocialConnect);
    AddCompactRow(rows, {canConnect ? MatchListRow::SocialConnect : MatchListRow::InviteFriend,
                         MatchListRow::SeasonalAchievement});
    AddRows(rows, list.myTurn, hasHeaders ? "home_your_turn" : "");
    if (list.myTurn.size() < 3 && list.waiting.empty()) AddEntry(rows, MatchListRow::Missions);
    AddEntry(rows, MatchListRow::UnfinishedMatch);
    const ListItems suggestions = ListSuggestions(int(list.myTurn.size()));
    // Without the service, the list lacks the matches with other players. So it must not say that there are no matches.
    const bool isServiceReachable = UnreachableHost().empty();
    if (!activeMatchCount && isServiceReachable && suggestions.empty() && list.completed.empty())
        rows.push_back(std::make_shared<MatchListWelcomeData>());
    else if (!activeMatchCount && isServiceReachable)
        rows.push_back(std::make_shared<MatchListEmptyData>());
    std::ranges::copy(suggestions, std::back_inserter(rows));
    AddRows(rows, list.waiting, hasHeaders ? "home_their_turn" : "");
    AddEntry(rows, MatchListRow::Teasers);
    AddRows(rows, list.completed, "home_finished", true);
    AddEntry(rows, MatchListRow::NativeAd);
    UpdateListedCards(rows);
    LogMatchCountsOnce(list, suggestions);
    const float position = MatchListView->Scroller->ScrollPosition();
    MatchListView->Populate(std::move(rows));
    MatchListView->Scroller->SetScrollPosition(position);

    std::vector<std::int64_t> missingProfiles;
    for (const auto* section : {&list.myTurn, &list.waiting, &list.completed})
        for (const Match& match : *section)
            if (match.OpponentId() > 0 && !ServiceLocator::Social->GetCachedProfile(match.OpponentId()))
                missingProfiles.push_back(match.OpponentId());
    if (!missingProfiles.empty()) WrapErrors(LoadProfiles(std::move(missingProfiles)));
}

void MatchLobbyView::LogMatchCountsOnce(const MatchList& list, const ListItems& suggestions) {
    if (std::exchange(hasLoggedCounts, true)) return;
    const int botMatches =
        std::ranges::any_of(suggestions, [](const auto& row) { return dynamic_cast<NewBotMatchItemData*>(&*row); });
    const int myTurnMatches = int(list.myTurn.size()), theirTurnMatches = int(list.waiting.size());
    Stats::Count(StatsAction::lobby_loaded_matches_available,
                 {{StatsProp::my_turn_match_count, myTurnMatches + botMatches},
                  {StatsProp::their_turn_match_count, theirTurnMatches},
                  {StatsProp::in_progress_match_count, myTurnMatches + theirTurnMatches},
                  {StatsProp::completed_match_count, int(list.completed.size())},
                  {StatsProp::new_bot_match_of_the_day_count, botMatches}});
}

/// Asks for confirmation, then removes finished matches. Keeps those whose result the player has not seen yet, unless
/// they were cancelled.
platform::DetachedTask<void> MatchLobbyView::BeginClearMatches() {
    if (!co_await ConfirmDialog::Display(ConfirmDisposition::Neutral, Loc::alize("clear_matches_confirm_header"),
                                         Loc::alize("clear_matches_confirm_body")))
        co_return;
    if (OnlineMatches()) {
        std::set<std::string> kept; // ids of matches to keep: running ones, and those whose result is still unseen
        for (const auto& [id, match] : OnlineMatches()->AllMatches())
            if (!match.WasCancelled() && IsResultUnrecorded(match)) kept.insert(id);
        if (co_await WhenSaved() && OnlineMatches()) co_await OnlineMatches()->Service().ClearRecentMatches(kept);
    }
    co_await Enqueue(game::CreateClearRecentPracticeMatchesCommand());
    if (OnlineMatches()) co_await OnlineMatches()->Service().RefreshMatches(true);
    if (node) WrapErrors(ReloadNextFrame());
}

Task<void> MatchLobbyView::LoadProfiles(std::vector<std::int64_t> opponents) {
    co_await ServiceLocator::Social->LoadPlayerProfiles(std::move(opponents));
    MatchListView->Refresh();
}

Task<void> MatchLobbyView::BeginReload(bool clearMissingMatches) {
    const ReentrancyGuard guard(isReloading);
    if (!guard || !OnlineMatches()) co_return;
    lastRefreshTime = RealTime();
    {
        // Show a loading screen only if the player has requested the refresh by pulling the list down.
        std::optional<LoadingCover> cover;
        if (clearMissingMatches) cover.emplace(Loc::alize("home_refreshing"), Loc::alize("home_refreshing_body"));
        co_await OnlineMatches()->Service().RefreshMatches(clearMissingMatches);
    }
    WrapErrors(ReloadNextFrame());
    MatchInvitations& invitations = OnlineMatches()->Invitations();
    co_await invitations.EnqueueForQuietInvitesIfNecessary();
    co_await invitations.SendQuietInvitesIfNecessary();
    co_await invitations.ActivatePendingInvitations();
}

Task<void> MatchLobbyView::ReloadNextFrame() {
    isOutdated = true;
    co_await platform::NextFrame();
    if (isOutdated && !platform::Input::Get().IsAnyPointerDown()) ReloadMatches();
}

/// Scrolls to the top, where the list shows the matches in which it is the player's turn.
void MatchLobbyView::OnEnabled() {
    if (openMatch) MatchListView->Scroller->SetScrollPosition(0);
}

void MatchLobbyView::OnFrame() {
    // Do not move rows while the player touches the screen: reload the list afterwards.
    const bool isTouched = platform::Input::Get().IsAnyPointerDown();
    if (std::exchange(wasTouched, isTouched) && !isTouched && isOutdated) ReloadMatches();
    const bool isPulledDown = MatchListView->Scroller->ScrollPosition() < pullToRefreshOffset;
    isPulled = isPulled && isPulledDown;
    if (isReloading || !OnlineMatches()) return;
    if (isPulledDown && !std::exchange(isPulled, true))
        WrapErrors(BeginReload(true));
    else if (GameConstants::DoAutoLobbyReload && RealTime() - lastRefreshTime > reloadPeriod)
        WrapErrors(BeginReload(false));
}

void MatchLobbyView::OnPaused(bool paused) {
    if (!paused && node->IsActiveInTree()) WrapErrors(BeginReload(false));
}

void MatchListHeader::Describe(Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchListHeader::HeaderText, &MatchListHeader::trashButton, &MatchListHeader::OnTrashClicked>();
}
void MatchListHeader::OnNewDataReceived() {
    HeaderText->SetText(DataAs<MatchListHeaderData>().Text);
    trashButton->SetActive(bool(DataAs<MatchListHeaderData>().Clear));
}
void MatchListHeader::OnTrashClicked() { DataAs<MatchListHeaderData>().Clear(); }

void MatchListEntry::OnNewDataReceived() {
    const auto& layouts = DataAs<MatchListEntryData>().Layouts;
    // Does nothing if the row already shows these entries. They update themselves.
    if (std::exchange(shownLayouts, layouts) == layouts) return;
    for (platform::Node* old : node->Children()) platform::Destroy(old);
    for (const std::string& layout : layouts) platform::Assets::Get().Create(layout, node.Get());
}

} // namespace client
