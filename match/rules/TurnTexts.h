#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

class QuibbletGameState;
class QuibbletTurn;

/// Describes a turn's score in one line for the match lists, addressed to `reader`.
std::string GenerateMoveDescription(const QuibbletTurn& turn, std::int64_t reader);

/// Push notifications about a turn, in the current language. `mover` is a screen name, `turnCount` includes this turn.
std::string GeneratePushNotifText(const QuibbletTurn& turn, std::string_view mover, int turnCount, bool endsMatch);
std::string GeneratePushNotifTitle(std::string_view mover, int turnCount, bool isStakesMatch);

/// Describes how a match ended. `winner` is a player id, 0 for a draw, or negative for a bot. A player without a
/// `winnerName` is called unknown. For a draw, the score of `reader` comes first.
std::string GenerateCompleteDescription(const QuibbletGameState& state, std::int64_t reader, std::int64_t winner,
                                        std::string_view winnerName);

} // namespace game
