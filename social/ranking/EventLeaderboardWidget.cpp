#include "social/ranking/EventLeaderboardWidget.h"

#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "services/social/SocialManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::Task;

void EventLeaderboardCell::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&EventLeaderboardCell::RankSwitch, &EventLeaderboardCell::MeContainer, &EventLeaderboardCell::Profile,
           &EventLeaderboardCell::Rank>();
}

void EventLeaderboardCell::OnNewDataReceived() {
    const auto& row = DataAs<EventLeaderboardCellData>();
    SafeSetActive(MeContainer, row.Player.IsMe());
    SafeSetState(RankSwitch, row.Rank < 4 ? std::to_string(row.Rank) : "other");
    SafeSetText(Rank, FormatNumber(row.Rank));
    Profile->Render(row.Player, row.Score, row.Player.IsMe(), false);
}

Task<ListItems> LoadEventLeaderboard(EventInstance event, size_t places) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    const auto board = co_await social->Events->GetLeaderboardForEvent(std::move(event));
    std::vector<std::int64_t> players;
    for (const auto& member : board ? board->Members : std::vector<EventLeaderboardMember>())
        if (players.size() < places) players.push_back(member.PlayerId);
    const auto profiles = co_await social->LoadPlayerProfiles(players);
    ListItems rows;
    for (size_t i = 0; i < players.size(); ++i) {
        auto row = std::make_shared<EventLeaderboardCellData>();
        const auto profile = profiles.find(players[i]);
        row->Player.PlayerId = players[i];
        if (profile != profiles.end()) row->Player = profile->second;
        if (players[i] == social->Me().PlayerId) row->Player = social->Me();
        row->Rank = int(i) + 1;
        row->Score = board->Members[i].Score;
        rows.push_back(std::move(row));
    }
    co_return rows;
}

void EventLeaderboardWidget::Describe(platform::Description& d) {
    d.Bind<&EventLeaderboardWidget::Leaderboard>();
    d.Optional<&EventLeaderboardWidget::timerLabel, &EventLeaderboardWidget::timerText>();
}

void EventLeaderboardWidget::Setup(std::optional<EventInstance> event) {
    EndTasks(std::array<Object*, 1>{this});
    if (!std::exchange(isReady, true)) Leaderboard->Init();
    if (timerLabel)
        timerLabel->Show({.End = event ? event->EndsOn : platform::Time(),
                          .Format = &TimeLeftLabel::TwoParts,
                          .Then = TimeLeftLabel::Afterwards::Nothing,
                          .OnOver = [this] { SafeSetText(timerText, game::Embedded, "timeleft_over"); }});
    if (event)
        WrapErrors(BeginRenderLeaderboard(std::move(*event)));
    else
        Leaderboard->Populate({});
}

Task<void> EventLeaderboardWidget::BeginRenderLeaderboard(EventInstance event) {
    constexpr size_t places = 100;
    ListItems rows = co_await LoadEventLeaderboard(std::move(event), places);
    const auto me = std::ranges::find_if(
        rows, [](const auto& row) { return dynamic_cast<const EventLeaderboardCellData&>(*row).Player.IsMe(); });
    const int place = me == rows.end() ? -1 : int(me - rows.begin());
    Leaderboard->Populate(std::move(rows));
    if (place >= 0)
        co_await Leaderboard->DelayScroll(place, std::chrono::milliseconds(500), .5f, .5f, std::chrono::seconds(1));
}

} // namespace client
