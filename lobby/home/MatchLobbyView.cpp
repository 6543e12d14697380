#include "lobby/home/MatchLobbyView.h"

#include "app/GameState.h"
#include "levels/LetterBag.h"
#include "lobby/HomeEntries.h"
#include "match/practice/PracticeStarter.h"
#include "match/rules/MatchEnd.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"

namespace client {

using platform::Description;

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

struct MatchListItemData : ListCellData {
    Match MatchInfo;
    std::string Opponent, Score;
    std::function<void()> Open;
};

std::string DescribeScore(const Match& match, const std::string& opponent) {
    const game::Player& player = GameState::Player->record;
    const auto& state = player.practice_matches().at(match.UniqueId).save_state();
    const auto scoreOf = [](const game::QuibbletGamePlayer* side) { return std::to_string(side ? side->score() : 0); };
    const std::string mine = scoreOf(game::FindPlayer(state, player.id()));
    const std::string theirs = scoreOf(game::FindOpponent(state, player.id()));
    if (!match.IsComplete()) return mine + " : " + theirs;
    const std::int64_t winner = game::DetermineWinner(state);
    const char* result = winner == player.id() ? "home_result_won"
                         : winner == 0         ? "home_result_drawn"
                                               : "home_result_lost";
    return Loc::alize(game::General, result, {{"mine", mine}, {"theirs", theirs}, {"name", opponent}});
}

} // namespace

void MatchLobbyView::Describe(Description& d) { d.Bind<&MatchLobbyView::MatchListView>(); }

void MatchLobbyView::Init(std::function<void(const std::string&)> open) {
    openMatch = std::move(open);
    MatchListView->Show<MatchListHeaderData, MatchListHeader>();
    MatchListView->Show<MatchListEntryData, MatchListEntry>();
    MatchListView->Show<MatchListEmptyData, MatchListEmpty>();
    MatchListView->Show<MatchListItemData, MatchListItem>();
    MatchListView->Init();
    HomeEntries::Get().changed.Add(*this, [this] {
        if (entries != HomeEntries::Get().Wanted<MatchListRow>()) ReloadMatches();
    });
}

void MatchLobbyView::ReloadMatches() {
    const std::vector<Match> matches = PracticeStarter::FindAll();
    activeMatches = int(std::ranges::count_if(matches, [](const Match& match) { return !match.IsComplete(); }));
    entries = HomeEntries::Get().Wanted<MatchListRow>();
    ListItems rows;
    for (const bool isOver : {false, true}) {
        if (isOver)
            for (const HomeEntry* entry : entries) rows.push_back(std::make_shared<MatchListEntryData>(entry->layout));
        const size_t header = rows.size();
        for (const Match& match : matches) {
            if (match.IsComplete() != isOver) continue;
            const auto row = std::make_shared<MatchListItemData>();
            row->MatchInfo = match;
            row->Opponent = match.OpponentName.empty() ? Loc::alize(game::General, "bot_name") : match.OpponentName;
            row->Score = DescribeScore(match, row->Opponent);
            row->Open = [this, id = match.UniqueId] { openMatch(id); };
            rows.push_back(row);
        }
        if (rows.size() > header)
            rows.insert(rows.begin() + std::ptrdiff_t(header),
                        std::make_shared<MatchListHeaderData>(
                            Loc::alize(game::General, isOver ? "home_finished" : "home_your_turn")));
    }
    if (matches.empty()) rows.push_back(std::make_shared<MatchListEmptyData>());
    MatchListView->Populate(std::move(rows));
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

void MatchListItem::Describe(Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&MatchListItem::ProfilePic, &MatchListItem::NameText, &MatchListItem::ScoreText,
           &MatchListItem::ContinueButton, &MatchListItem::OnClicked>();
}

void MatchListItem::OnNewDataReceived() {
    const auto& row = DataAs<MatchListItemData>();
    const std::string icon = row.MatchInfo.OpponentIcon.empty() ? "Robot" : row.MatchInfo.OpponentIcon;
    if (const auto picture = platform::Sprite::Parse("Art/Avatars/" + icon)) ProfilePic->sprite = *picture;
    NameText->SetText(row.Opponent);
    ScoreText->SetText(row.Score);
    ContinueButton->SetActive(!row.MatchInfo.IsComplete());
}

void MatchListItem::OnClicked() { DataAs<MatchListItemData>().Open(); }

} // namespace client
