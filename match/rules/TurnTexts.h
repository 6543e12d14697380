#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

class QuibbletGameState;
class QuibbletTurn;

/// Describes a turn's score in one line for the match lists, addressed to `localPlayer`.
std::string GenerateMoveDescription(const QuibbletTurn& turn, std::int64_t localPlayer);

/// These return the text and the title of a push notification about a turn, in the current language. `playerName` is
/// the name of the player who took the turn. `turnCount` includes this turn.
std::string GeneratePushNotifText(const QuibbletTurn& turn, std::string_view playerName, int turnCount, bool endsMatch);
std::string GeneratePushNotifTitle(std::string_view playerName, int turnCount, bool isStakesMatch);

/// Returns a text that tells the result of a match. `winner` is a player id, 0 for a draw, or negative for a bot.
std::string GenerateCompleteDescription(const QuibbletGameState& state, std::int64_t localPlayer, std::int64_t winner,
                                        std::string_view winnerName);

} // namespace game
