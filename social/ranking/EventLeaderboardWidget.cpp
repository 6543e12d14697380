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

/// Delays before a failed request for the ranking or the players' names is repeated. The delay doubles after each
/// attempt, up to the maximum.
constexpr std::chrono::milliseconds firstRetryDelay{5000}, maxRetryDelay{60'000};

PlayerProfile Me() { return ServiceLocator::Social ? ServiceLocator::Social->Me() : PlayerProfile(); }

std::vector<game::Grant> FindPrize(const std::vector<EventRewardTier>& tiers, int rank) {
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

Task<ListItems> CreateRankingRows(std::vector<EventLeaderboardMember> members, std::string board) {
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
    const bool hasPrizesByRank = RulesOf(event.Type).Prizes == PrizesFor::Places;
    ListItems rows = co_await CreateRankingRows(std::move(members));
    for (const auto& item : rows) {
        auto& row = dynamic_cast<EventLeaderboardCellData&>(*item);
        if (hasPrizesByRank) row.Prize = FindPrize(event.PrizeTiers, row.Rank - 1);
    }
    co_return rows;
}

Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places) {
    co_return (co_await LoadRows(std::move(event), places, false)).value_or(ListItems());
}

int FindTopRowToCenter(platform::RecyclingList& list, int index) {
    const auto getRowStart = [&](int row) { return list.GetScrollPositionForDataIndex(row); };
    const float target = (getRowStart(index) + getRowStart(index + 1) - list.ViewportSize()) / 2;
    int topRow = 0;
    while (topRow < index && getRowStart(topRow) < target) ++topRow;
    return topRow;
}

Ranking CreateEventRanking(EventInstance event, size_t places) {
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
        return Show(CreateEventRanking(std::move(*event)));
    }
    Show({.Load = []() -> Task<std::optional<ListItems>> { co_return ListItems(); }, .End = platform::Time()});
}

void EventLeaderboardWidget::Show(Ranking ranking) {
    CancelTasks(std::array<Object*, 1>{this});
    if (!std::exchange(isListInitialized, true)) Leaderboard->Init();
    if (timerLabel && ranking.End)
        timerLabel->Show({.End = *ranking.End,
                          .TextKey = ranking.TimeKey,
                          .Format = &TimeLeftLabel::TwoParts,
                          .AtEnd = TimeLeftLabel::EndText::Nothing,
                          .OnEnd = [this] { SafeSetText(timerText, game::Embedded, "timeleft_over"); }});
    for (const auto& sign : {Busy, Empty, Failed}) SafeSetActive(sign, false);
    SafeSetActive(Mine, false);
    ownRowIndex = -1;
    isLoading = true;
    if (Busy) WrapErrors(ShowBusyIfSlow());
    WrapErrors(BeginRenderLeaderboard(std::move(ranking)));
}

/// Shows the loading indicator if loading takes longer than 300 ms.
Task<void> EventLeaderboardWidget::ShowBusyIfSlow() {
    co_await platform::Wait(std::chrono::milliseconds(300));
    SafeSetActive(Busy, isLoading);
}

void EventLeaderboardWidget::ShowOwnRow(const EventLeaderboardCellData& row) {
    if (!Mine) return;
    Mine->node->SetActive(true);
    Mine->SetData(std::make_shared<EventLeaderboardCellData>(row), *Leaderboard);
}

void EventLeaderboardWidget::OnLateFrame() {
    if (!Mine || ownRowIndex < 0 || alwaysShowsMine) return;
    auto& list = *Leaderboard->Scroller;
    const float rowStart = list.GetScrollPositionForDataIndex(ownRowIndex),
                rowEnd = list.GetScrollPositionForDataIndex(ownRowIndex + 1);
    const float hiddenAbove = list.ScrollPosition() - rowStart,
                hiddenBelow = rowEnd - list.ScrollPosition() - list.ViewportSize();
    Mine->node->SetActive(hiddenAbove > (rowEnd - rowStart) / 2 || hiddenBelow > list.spacing);
}

void EventLeaderboardWidget::FillPodium(ListItems& rows) {
    const size_t filledCount = std::min(Podium.size(), rows.size());
    SafeSetActive(PodiumContainer, filledCount > 0);
    for (size_t i = 0; i < Podium.size(); ++i) {
        Podium[i]->node->SetActive(i < filledCount);
        if (i < filledCount) Podium[i]->SetData(rows[i], *Leaderboard);
    }
    rows.erase(rows.begin(), rows.begin() + std::ptrdiff_t(filledCount));
}

Task<void> EventLeaderboardWidget::LoadMissingNames(ListItems rows) {
    std::vector<std::int64_t> missingPlayers;
    for (const auto& row : rows)
        if (const auto& player = dynamic_cast<const EventLeaderboardCellData&>(*row).Player; player.ScreenName.empty())
            missingPlayers.push_back(player.PlayerId);
    for (auto retryDelay = firstRetryDelay; !missingPlayers.empty();
         retryDelay = std::min(2 * retryDelay, maxRetryDelay)) {
        const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
        if (!social || social->IsOffline()) co_return; // retrying is useless while offline
        co_await platform::Wait(retryDelay);
        const auto loadedProfiles = co_await social->LoadPlayerProfiles(missingPlayers);
        // Requests each profile only until it is loaded. A loaded profile may have an empty name, which a further
        // request would not change.
        std::erase_if(missingPlayers, [&](std::int64_t id) { return loadedProfiles.contains(id); });
        for (const auto& item : rows) {
            auto& row = dynamic_cast<EventLeaderboardCellData&>(*item);
            if (const auto profile = loadedProfiles.find(row.Player.PlayerId); profile != loadedProfiles.end())
                row.Player = profile->second;
        }
        if (loadedProfiles.empty()) continue;
        Leaderboard->Refresh();
        for (const auto& podiumCell : Podium)
            if (podiumCell->node->IsActive()) podiumCell->Refresh();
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
    if (ranking.Mine) ShowOwnRow(*ranking.Mine);
    WrapErrors(LoadMissingNames(*rows));
    FillPodium(*rows);
    // If the player is on the podium, the separate row is not needed.
    if (rowIndex >= 0 && rowIndex < int(Podium.size()) && !alwaysShowsMine) SafeSetActive(Mine, false);
    rowIndex -= int(Podium.size());
    Leaderboard->Populate(std::move(*rows));
    ownRowIndex = std::max(-1, rowIndex);
    if (rowIndex < 0) co_return;
    auto& list = *Leaderboard->Scroller;
    const float rowHeight =
        list.GetScrollPositionForDataIndex(rowIndex + 1) - list.GetScrollPositionForDataIndex(rowIndex);
    // If the list is less than 1.5 rows high, it has room only for the player's row.
    const bool showsOtherRows = list.ViewportSize() > 1.5f * rowHeight;
    co_await Leaderboard->DelayScroll(FindTopRowToCenter(list, rowIndex), std::chrono::milliseconds(500), 0,
                                      showsOtherRows ? -visiblePartOfPreviousRow : 0, std::chrono::seconds(1));
}

} // namespace client
