#include "match/game_over/GameOverOverlay.h"

#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "match/rules/MatchEnd.h"
#include "match/turn/TurnRecords.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void GameOverOverlay::Describe(Description& d) {
    d.Bind<&GameOverOverlay::GameOverPanel, &GameOverOverlay::GameOverTitle, &GameOverOverlay::GameOverBody,
           &GameOverOverlay::GameOverBest, &GameOverOverlay::WinnerTrophy, &GameOverOverlay::WinnerLight,
           &GameOverOverlay::OnPlayAgainClicked>();
}

/// What went well, whoever has won.
static int BestTurn(const game::QuibbletGameState& state, std::int64_t player) {
    int best = 0;
    for (const auto& turn : state.history())
        if (turn.player_id() == player) best = std::max(best, turn.total_score());
    return best;
}

void GameOverOverlay::ShineOnWinner() {
    auto& light = *WinnerLight;
    light.node->SetActive(true);
    light.opacity = 1;
    light.node->SetScale(.2f);
    ScaleTo(*light.node, 1, {Seconds(.5), Ease::OutCubic});
    TurnBy(*light.node, 40, {Seconds(2.4), Ease::OutCubic});
    FadeTo(light, 0, {.length = Seconds(1), .ease = Ease::InCubic, .delay = Seconds(1.4)});
    PunchScale(*WinnerTrophy, {.4f, .4f, 0}, Seconds(.6), {3, 1});
}

void GameOverOverlay::Display() {
    const bool isNews = Part<TurnRecords>().RecordMatchCompleteIfRequired();
    Played().SaveLocalTurnState();
    const std::int64_t winner = DetermineWinner(Played().State());
    const bool isWon = winner == Played().MyPlayerId();
    GameOverTitle->SetText(Loc::alize(game::General, isWon ? "match_won" : winner == 0 ? "match_drawn" : "match_lost"));
    GameOverBody->SetText(Played().Match().GameEndDescription);
    GameOverBest->SetText(Loc::alize(game::General, "match_over_best_turn",
                                     {{"score", FormatNumber(BestTurn(Played().State(), Played().MyPlayerId()))}}));
    WinnerTrophy->SetActive(isWon);
    WinnerLight->node->SetActive(false);
    GameOverPanel->SetActive(true);
    const Vec2 place = GameOverPanel->AnchoredPosition();
    GameOverPanel->SetAnchoredPosition(place - Vec2{0, GameOverPanel->Size().y});
    MoveTo(*GameOverPanel, place, {Seconds(.35), Ease::OutBack});
    if (isWon) ShineOnWinner();
    if (isNews) PlayClip(isWon ? "MatchOver" : "MatchOverLost");
}

} // namespace client
