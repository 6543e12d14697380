#include "lobby/home/MatchLobbyView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "lobby/HomeEntries.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lobby/MatchListItem.h"
#include "match/practice/PracticeStarter.h"
#include "services/social/SocialManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace client {

using platform::Description;
using platform::Seconds;
using platform::Task;

namespace {

struct MatchListHeaderData : ListCellData {
    explicit MatchListHeaderData(std::string text) : Text(std::move(text)) {}
    std::string Text;
};

struct MatchListEntryData : ListCellData {
    explicit MatchListEntryData(std::string layout) : Layout(std::move(layout)) {}
    std::string Layout;
};

struct MatchListEmptyData : ListCellData {};

constexpr Seconds reloadPeriod(60);
constexpr float pullDown = -300; // units

Seconds RealTime() { return platform::MainLoop::Get().RealTime(); }

MatchList ListAll() {
    std::vector<Match> matches = PracticeStarter::FindAll();
    if (OnlineMatches())
        for (const auto& [id, match] : OnlineMatches()->AllMatches()) matches.push_back(match);
    const auto& seen = GameState::Player->record.recent_matches_completed();
    return ListMatches(std::move(matches), {seen.begin(), seen.end()}, 0, UnixNow());
}

} // namespace

void MatchLobbyView::Describe(Description& d) { d.Bind<&MatchLobbyView::MatchListView>(); }

void MatchLobbyView::Init(std::function<void(const std::string&)> open) {
    openMatch = std::move(open);
    MatchListView->Show<MatchListHeaderData, MatchListHeader>();
    MatchListView->Show<MatchListEntryData, MatchListEntry>();
    MatchListView->Show<MatchListEmptyData, MatchListEmpty>();
    MatchListView->Show<MatchItemData, MatchListItem>();
    MatchListView->Init();
    HomeEntries::Get().changed.Add(*this, [this] {
        if (entries != HomeEntries::Get().Wanted<MatchListRow>()) ReloadMatches();
    });
    if (!ServiceLocator::Matches) return;
    ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match&) {
        if (node->IsActiveInTree()) ReloadMatches();
    });
}

void MatchLobbyView::AddRows(ListItems& rows, const std::vector<Match>& matches, const char* headerKey) const {
    if (matches.empty()) return;
    rows.push_back(std::make_shared<MatchListHeaderData>(Loc::alize(headerKey)));
    for (const Match& match : matches) {
        const auto row = std::make_shared<MatchItemData>();
        row->MatchInfo = match;
        row->Open = openMatch;
        rows.push_back(row);
    }
}

void MatchLobbyView::ReloadMatches() {
    lastRefreshTime = RealTime();
    const MatchList list = ListAll();
    activeMatches = int(list.myTurn.size() + list.waiting.size());
    entries = HomeEntries::Get().Wanted<MatchListRow>();
    ListItems rows;
    AddRows(rows, list.myTurn, "home_your_turn");
    for (const HomeEntry* entry : entries) rows.push_back(std::make_shared<MatchListEntryData>(entry->layout));
    AddRows(rows, list.waiting, "home_their_turn");
    AddRows(rows, list.completed, "home_finished");
    if (!list.HasActive() && list.completed.empty()) rows.push_back(std::make_shared<MatchListEmptyData>());
    const float position = MatchListView->Scroller->ScrollPosition();
    MatchListView->Populate(std::move(rows));
    MatchListView->Scroller->SetScrollPosition(position);

    std::vector<std::int64_t> unknown;
    for (const auto* section : {&list.myTurn, &list.waiting, &list.completed})
        for (const Match& match : *section)
            if (match.OpponentId() > 0 && !ServiceLocator::Social->GetCachedProfile(match.OpponentId()))
                unknown.push_back(match.OpponentId());
    if (!unknown.empty()) WrapErrors(LoadProfiles(std::move(unknown)));
}

Task<void> MatchLobbyView::LoadProfiles(std::vector<std::int64_t> opponents) {
    co_await ServiceLocator::Social->LoadPlayerProfiles(std::move(opponents));
    MatchListView->Refresh();
}

Task<void> MatchLobbyView::BeginReload(bool clearMissingMatches) {
    const BusyScope busy(isReloading);
    if (!busy || !OnlineMatches()) co_return;
    lastRefreshTime = RealTime();
    co_await OnlineMatches()->Service().RefreshMatches(clearMissingMatches);
    ReloadMatches();
    MatchInvitations& invitations = OnlineMatches()->Invitations();
    co_await invitations.EnqueueForQuietInvitesIfNecessary();
    co_await invitations.SendQuietInvitesIfNecessary();
    co_await invitations.ActivatePendingInvitations();
}

void MatchLobbyView::OnFrame() {
    if (isReloading || !OnlineMatches()) return;
    if (MatchListView->Scroller->ScrollPosition() < pullDown)
        WrapErrors(BeginReload(true));
    else if (RealTime() - lastRefreshTime > reloadPeriod)
        WrapErrors(BeginReload(false));
}

void MatchLobbyView::OnPaused(bool paused) {
    if (!paused && node->IsActiveInTree()) WrapErrors(BeginReload(false));
}

void MatchListHeader::Describe(Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchListHeader::HeaderText>();
}
void MatchListHeader::OnNewDataReceived() { HeaderText->SetText(DataAs<MatchListHeaderData>().Text); }

void MatchListEntry::OnNewDataReceived() {
    const std::string& layout = DataAs<MatchListEntryData>().Layout;
    if (std::exchange(shownLayout, layout) == layout) return; // it follows its feature by itself
    for (platform::Node* old : node->Children()) platform::Destroy(old);
    platform::Assets::Get().Create(layout, node.Get());
}

} // namespace client
