#include "social/ranking/EventLeaderboardWidget.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "services/social/SocialManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

namespace {

/// After each failed attempt, the delay before the next one doubles, up to the maximum.
constexpr std::chrono::milliseconds firstRetryDelay{5000}, maxRetryDelay{60'000};

PlayerProfile Me() { return ServiceLocator::Social ? ServiceLocator::Social->Me() : PlayerProfile(); }

std::vector<game::Grant> PrizeOf(const std::vector<EventRewardTier>& tiers, int rank) {
    const auto tier = std::ranges::find_if(
        tiers, [&](const EventRewardTier& tier) { return tier.StartThreshold <= rank && rank <= tier.EndThreshold; });
    return tier == tiers.end() ? std::vector<game::Grant>() : tier->Rewards;
}

} // namespace

void MarkEventEndSeen(const EventInstance& event) {
    const std::string flag = fmt::format("{}_OverSeen", event.UniqueId);
    if (event.HasEnded() && game::GetFlag(GameState::Player->record, flag, -1) < 1)
        WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
}

void EventLeaderboardCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&EventLeaderboardCell::RankSwitch, &EventLeaderboardCell::MeContainer, &EventLeaderboardCell::Profile,
           &EventLeaderboardCell::Rank>();
    d.Optional<&EventLeaderboardCell::Prizes>();
}

void EventLeaderboardCell::OnNewDataReceived() {
    const auto& row = DataAs<EventLeaderboardCellData>();
    SafeSetActive(MeContainer, row.Player.IsMe());
    SafeSetState(RankSwitch, row.Rank >= 1 && row.Rank < 4 && row.Score > 0 ? std::to_string(row.Rank) : "other");
    SafeSetText(Rank, row.Rank < 1 ? "–" : FormatNumber(row.Rank));
    Profile->Render(row.Player, row.Score, row.Player.IsMe(), false, row.Board);
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(Prizes, row.Prize);
}

Task<ListItems> MakeRankingRows(std::vector<EventLeaderboardMember> members, std::string board) {
    std::vector<std::int64_t> players;
    for (const auto& member : members) players.push_back(member.PlayerId);
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    const auto profiles = co_await social->LoadPlayerProfiles(players);
    ListItems rows;
    for (const auto& member : members) {
        auto row = std::make_shared<EventLeaderboardCellData>();
        const auto profile = profiles.find(member.PlayerId);
        row->Player.PlayerId = member.PlayerId;
        if (profile != profiles.end()) row->Player = profile->second;
        if (member.PlayerId == social->Me().PlayerId) row->Player = social->Me();
        if (row->Player.IsDeleted) continue;
        row->Rank = member.Rank + 1;
        row->Score = member.Score;
        row->Board = board;
        rows.push_back(std::move(row));
    }
    co_return rows;
}

static Task<std::optional<ListItems>> LoadRows(EventInstance event, size_t places, bool includesPlayer) {
    const auto board = co_await ServiceLocator::Social->Events->GetLeaderboardForEvent(event);
    if (!board) co_return std::nullopt;
    auto members = board->Members;
    if (members.size() > places) members.resize(places);
    if (includesPlayer && board->Me && size_t(board->Me->Rank) >= members.size()) members.push_back(*board->Me);
    const bool hasPlaces = RulesOf(event.Type).Prizes == PrizesFor::Places;
    ListItems rows = co_await MakeRankingRows(std::move(members));
    for (const auto& item : rows) {
        auto& row = dynamic_cast<EventLeaderboardCellData&>(*item);
        if (hasPlaces) row.Prize = PrizeOf(event.PrizeTiers, row.Rank - 1);
    }
    co_return rows;
}

Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places) {
    co_return (co_await LoadRows(std::move(event), places, false)).value_or(ListItems());
}

int TopRowAround(platform::RecyclingList& list, int index) {
    const auto startOf = [&](int row) { return list.GetScrollPositionForDataIndex(row); };
    const float target = (startOf(index) + startOf(index + 1) - list.ViewportSize()) / 2;
    int top = 0;
    while (top < index && startOf(top) < target) ++top;
    return top;
}

Ranking MakeRanking(EventInstance event, size_t places) {
    const auto& social = ServiceLocator::Social;
    const int score = social && social->Events ? social->Events->GetScore(event) : 0;
    const platform::Time end = event.EndsOn;
    Ranking ranking{.Load = [event = std::move(event), places] { return LoadRows(event, places, true); }, .End = end};
    ranking.Mine.emplace();
    ranking.Mine->Player = Me();
    ranking.Mine->Score = score;
    return ranking;
}

void EventLeaderboardWidget::Describe(platform::Description& d) {
    d.Bind<&EventLeaderboardWidget::Leaderboard>();
    d.Optional<&EventLeaderboardWidget::timerLabel, &EventLeaderboardWidget::timerText, &EventLeaderboardWidget::Busy,
               &EventLeaderboardWidget::Empty, &EventLeaderboardWidget::Failed, &EventLeaderboardWidget::Mine,
               &EventLeaderboardWidget::alwaysShowsMine, &EventLeaderboardWidget::PodiumContainer,
               &EventLeaderboardWidget::Podium>();
}

void EventLeaderboardWidget::Setup(std::optional<EventInstance> event) {
    if (event) {
        MarkEventEndSeen(*event);
        return Show(MakeRanking(std::move(*event)));
    }
    Show({.Load = []() -> Task<std::optional<ListItems>> { co_return ListItems(); }, .End = platform::Time()});
}

void EventLeaderboardWidget::Show(Ranking ranking) {
    CancelTasks(std::array<Object*, 1>{this});
    if (!std::exchange(isReady, true)) Leaderboard->Init();
    if (timerLabel && ranking.End)
        timerLabel->Show({.End = *ranking.End,
                          .TextKey = ranking.TimeKey,
                          .Format = &TimeLeftLabel::TwoParts,
                          .AtEnd = TimeLeftLabel::EndText::Nothing,
                          .OnEnd = [this] { SafeSetText(timerText, game::Embedded, "timeleft_over"); }});
    for (const auto& sign : {Busy, Empty, Failed}) SafeSetActive(sign, false);
    SafeSetActive(Mine, false);
    myRow = -1;
    isLoading = true;
    if (Busy) WrapErrors(ShowLoadingSign());
    WrapErrors(BeginRenderLeaderboard(std::move(ranking)));
}

/// Shows the loading indicator if loading takes longer than 300 ms.
Task<void> EventLeaderboardWidget::ShowLoadingSign() {
    co_await platform::Wait(std::chrono::milliseconds(300));
    SafeSetActive(Busy, isLoading);
}

void EventLeaderboardWidget::ShowMine(const EventLeaderboardCellData& row) {
    if (!Mine) return;
    Mine->node->SetActive(true);
    Mine->SetData(std::make_shared<EventLeaderboardCellData>(row), *Leaderboard);
}

void EventLeaderboardWidget::OnLateFrame() {
    if (!Mine || myRow < 0 || alwaysShowsMine) return;
    auto& list = *Leaderboard->Scroller;
    const float start = list.GetScrollPositionForDataIndex(myRow), end = list.GetScrollPositionForDataIndex(myRow + 1);
    const float above = list.ScrollPosition() - start, below = end - list.ScrollPosition() - list.ViewportSize();
    Mine->node->SetActive(above > (end - start) / 2 || below > list.spacing);
}

void EventLeaderboardWidget::FillPodium(ListItems& rows) {
    const size_t filled = std::min(Podium.size(), rows.size());
    SafeSetActive(PodiumContainer, filled > 0);
    for (size_t i = 0; i < Podium.size(); ++i) {
        Podium[i]->node->SetActive(i < filled);
        if (i < filled) Podium[i]->SetData(rows[i], *Leaderboard);
    }
    rows.erase(rows.begin(), rows.begin() + std::ptrdiff_t(filled));
}

Task<void> EventLeaderboardWidget::LoadMissingNames(ListItems rows) {
    std::vector<std::int64_t> unknown;
    for (const auto& row : rows)
        if (const auto& player = dynamic_cast<const EventLeaderboardCellData&>(*row).Player; player.ScreenName.empty())
            unknown.push_back(player.PlayerId);
    for (auto retryDelay = firstRetryDelay; !unknown.empty(); retryDelay = std::min(2 * retryDelay, maxRetryDelay)) {
        const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
        if (!social || social->IsOffline()) co_return; // retrying is useless while offline
        co_await platform::Wait(retryDelay);
        const auto found = co_await social->LoadPlayerProfiles(unknown);
        // Do not load these again, even if their names are empty.
        std::erase_if(unknown, [&](std::int64_t id) { return found.contains(id); });
        for (const auto& item : rows) {
            auto& row = dynamic_cast<EventLeaderboardCellData&>(*item);
            if (const auto profile = found.find(row.Player.PlayerId); profile != found.end())
                row.Player = profile->second;
        }
        if (found.empty()) continue;
        Leaderboard->Refresh();
        for (const auto& place : Podium)
            if (place->node->IsActive()) place->Refresh();
    }
}

Task<void> EventLeaderboardWidget::BeginRenderLeaderboard(Ranking ranking) {
    auto rows = co_await ranking.Load();
    isLoading = false;
    SafeSetActive(Busy, false);
    if (!rows) Leaderboard->Populate({});
    for (auto retryDelay = firstRetryDelay; !rows; retryDelay = std::min(2 * retryDelay, maxRetryDelay)) {
        SafeSetActive(Failed, true);
        if (!ServiceLocator::Social || ServiceLocator::Social->IsOffline()) co_return;
        co_await platform::Wait(retryDelay);
        rows = co_await ranking.Load();
    }
    SafeSetActive(Failed, false);
    SafeSetActive(Empty, rows->empty());
    const auto me = std::ranges::find_if(
        *rows, [](const auto& row) { return dynamic_cast<const EventLeaderboardCellData&>(*row).Player.IsMe(); });
    int rowIndex = me == rows->end() ? -1 : int(me - rows->begin());
    if (rowIndex >= 0) ranking.Mine = dynamic_cast<const EventLeaderboardCellData&>(**me);
    if (ranking.Mine && !ranking.MyName.empty()) ranking.Mine->Player.ScreenName = ranking.MyName;
    if (rowIndex >= 0) *me = std::make_shared<EventLeaderboardCellData>(*ranking.Mine);
    if (ranking.Mine) ShowMine(*ranking.Mine);
    WrapErrors(LoadMissingNames(*rows));
    FillPodium(*rows);
    // The player is on the podium, so the separate row is not needed.
    if (rowIndex >= 0 && rowIndex < int(Podium.size()) && !alwaysShowsMine) SafeSetActive(Mine, false);
    rowIndex -= int(Podium.size());
    Leaderboard->Populate(std::move(*rows));
    myRow = std::max(-1, rowIndex);
    if (rowIndex < 0) co_return;
    auto& list = *Leaderboard->Scroller;
    const float row = list.GetScrollPositionForDataIndex(rowIndex + 1) - list.GetScrollPositionForDataIndex(rowIndex);
    const bool showsOtherRows = list.ViewportSize() > 1.5f * row; // a very low list has room for the player only
    co_await Leaderboard->DelayScroll(TopRowAround(list, rowIndex), std::chrono::milliseconds(500), 0,
                                      showsOtherRows ? -fadingPartOfRow : 0, std::chrono::seconds(1));
}

} // namespace client
