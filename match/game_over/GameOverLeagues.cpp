#include "match/game_over/GameOverLeagues.h"

#include "match/rules/LeagueHooks.h"
#include "platform/motion/Move.h"

namespace client {

using platform::Ease;
using platform::Seconds;

void GameOverLeagues::Describe(platform::Description& d) {
    d.Bind<&GameOverLeagues::leaguesContent, &GameOverLeagues::leaguesContinueButton, &GameOverLeagues::leaguesListView,
           &GameOverLeagues::leaguesRewardIcon, &GameOverLeagues::OnLeaguesContinueClicked>();
}

bool GameOverLeagues::SetupLeaguesLeaderboard(int points) {
    leaguesContent->node->SetActive(false);
    auto standings = points > 0 ? LeagueHooks::FindStandings() : std::nullopt;
    if (!standings || !standings->Board.Me) return false;
    score = standings->Board.Me->Score;
    leaguesContent->node->SetActive(true); // must come first: a hidden list creates no rows
    leaguesContent->opacity = 0;
    leaguesContent->blocksTouches = false;
    if (!std::exchange(isListReady, true)) leaguesListView->Init();
    leaguesListView->RenderLiveLeaderboard(std::move(standings->Board), std::move(standings->Tier), points, true);
    return true;
}

platform::Task<void> GameOverLeagues::PlayLeagueRewardsAnimation(platform::Vec3 start) {
    leaguesContinue = {};
    leaguesContinueButton->opacity = 0;
    leaguesContent->blocksTouches = true;
    co_await FadeTo(*leaguesContent, 1, {Seconds(.2)});
    if (const auto* cell = leaguesListView->GetPlayerCell()) {
        platform::Node &marker = *cell->MyScoreIcon, &icon = *leaguesRewardIcon;
        icon.SetActive(true);
        icon.SetWorldPosition(start);
        icon.SetScale(1);
        ScaleTo(icon, .2f, {Seconds(.5), Ease::InSine});
        co_await MoveInWorldTo(icon, marker.WorldPosition(), {Seconds(.5), Ease::InOutSine});
        icon.SetActive(false);
        if (auto* updatedCell = leaguesListView->GetPlayerCell()) {
            updatedCell->SetScore(*score);
            updatedCell->MyScoreIcon->SetScale(1.2f);
            co_await ScaleTo(*updatedCell->MyScoreIcon, 1, {Seconds(.35), Ease::OutCubic});
        }
        co_await leaguesListView->AnimatePlayerToSpot();
    }
    FadeTo(*leaguesContinueButton, 1, {Seconds(.5)});
    co_await leaguesContinue;
    leaguesContent->blocksTouches = false;
    co_await FadeTo(*leaguesContent, 0, {Seconds(.2)});
    leaguesContent->node->SetActive(false);
}

} // namespace client
