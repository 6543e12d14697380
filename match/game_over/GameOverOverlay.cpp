#include "match/game_over/GameOverOverlay.h"

#include "app/SoundManager.h"
#include "match/rules/MatchEnd.h"
#include "match/turn/TurnRecords.h"
#include "platform/motion/Move.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

void GameOverOverlay::Describe(Description& d) {
    d.Bind<&GameOverOverlay::GameOverPanel, &GameOverOverlay::GameOverTitle, &GameOverOverlay::GameOverBody,
           &GameOverOverlay::OnPlayAgainClicked>();
}

void GameOverOverlay::Display() {
    const bool isNews = Part<TurnRecords>().RecordMatchCompleteIfRequired();
    Played().SaveLocalTurnState();
    const std::int64_t winner = DetermineWinner(Played().State());
    const bool isWon = winner == Played().MyPlayerId();
    GameOverTitle->SetText(Loc::alize(game::General, isWon ? "match_won" : winner == 0 ? "match_drawn" : "match_lost"));
    GameOverBody->SetText(Played().Match().GameEndDescription);
    GameOverPanel->SetActive(true);
    const Vec2 place = GameOverPanel->AnchoredPosition();
    GameOverPanel->SetAnchoredPosition(place - Vec2{0, GameOverPanel->Size().y});
    MoveTo(*GameOverPanel, place, {Seconds(.35), Ease::OutBack});
    if (isNews) PlayClip(isWon ? "MatchOver" : "MatchOverLost");
}

} // namespace client
