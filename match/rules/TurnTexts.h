#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

class QuibbletGameState;
class QuibbletTurn;

/// What a turn brought, in one line for the match lists. `reader` is the local player.
std::string GenerateMoveDescription(const QuibbletTurn& turn, std::int64_t reader);

/// Sent to the other player's device, which may speak another language: always in English. `mover` is a screen name,
/// `turnCount` includes this turn.
std::string GeneratePushNotifText(const QuibbletTurn& turn, std::string_view mover, int turnCount, bool endsMatch);
std::string GeneratePushNotifTitle(std::string_view mover, int turnCount, bool isStakesMatch);

/// How a match ended. `winner` is 0 for a draw; his name is not needed when he is a computer (a negative id), and an
/// empty one reads as an unknown player.
std::string GenerateCompleteDescription(const QuibbletGameState& state, std::int64_t reader, std::int64_t winner,
                                        std::string_view winnerName);

} // namespace game
