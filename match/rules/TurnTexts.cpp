#include "match/rules/TurnTexts.h"

#include "app/util/Culture.h"
#include "app/util/LocalText.h"
#include "levels/LetterBag.h"
#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log textsLog("client.QuibbletsGameboard");

std::string ScoreText(const QuibbletGamePlayer* player) { return client::FormatNumber(player ? player->score() : 0); }

} // namespace

std::string GenerateMoveDescription(const QuibbletTurn& turn, std::int64_t localPlayer) {
    std::string key = turn.player_id() == localPlayer ? "player_turn_description" : "opponent_turn_description";
    if (turn.total_score() == 1) key += "_single";
    return client::LocalText(key, {{"score", fmt::to_string(turn.total_score())}});
}

std::string GeneratePushNotifText(const QuibbletTurn& turn, std::string_view playerName, int turnCount,
                                  bool endsMatch) {
    if (turnCount < 2) return client::LocalText("pn_your_move");
    return client::LocalText(endsMatch ? "pn_turn_ended_match" : "pn_turn_scored",
                             {{"name", std::string(playerName)}, {"points", fmt::to_string(turn.total_score())}});
}

std::string GeneratePushNotifTitle(std::string_view playerName, int turnCount, bool isStakesMatch) {
    const char* key = isStakesMatch ? (turnCount < 2 ? "pn_challenge_invited" : "pn_challenge_played")
                                    : (turnCount < 2 ? "pn_match_invited" : "pn_match_played");
    return client::LocalText(key, {{"name", std::string(playerName)}});
}

std::string GenerateCompleteDescription(const QuibbletGameState& state, std::int64_t localPlayer, std::int64_t winner,
                                        std::string_view winnerName) {
    if (winner == 0)
        return client::LocalText("game_complete_draw", {{"scorePlayer1", ScoreText(FindPlayer(state, localPlayer))},
                                                        {"scorePlayer2", ScoreText(FindOpponent(state, localPlayer))}});

    const auto* winningPlayer = FindPlayer(state, winner);
    const auto* losingPlayer = FindOpponent(state, winner);
    if (!winningPlayer || !losingPlayer) {
        textsLog.Error("Failed to find {} for generating description", winningPlayer ? "loser" : "winner");
        return client::LocalText("game_complete_generic");
    }
    const std::string name = winner < 0           ? client::LocalText("bot_name")
                             : winnerName.empty() ? client::LocalText("UnknownPlayer")
                                                  : std::string(winnerName);
    return client::LocalText("game_complete_win", {{"winningPlayerScore", ScoreText(winningPlayer)},
                                                   {"losingPlayerScore", ScoreText(losingPlayer)},
                                                   {"winningPlayerScreenName", name}});
}

} // namespace game
