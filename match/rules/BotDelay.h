#pragma once

#include "platform/core/Time.h"

namespace client {
class Random;
}

namespace game {

class BotDelayState;
class BotDelayTuning;
class BotTurnDelayTuning;

/// Seconds that a computer opponent seems to think about a turn of a duel.
int GetBotTurnDelayForDuel(int turnCount, int botLetters, client::Random& random);

struct BotDelayFacts {
    std::string_view mode; // of the match, as is its difficulty
    std::string_view difficulty;
    int turnCount = 0;
    int botLetters = 0;
    bool isDuel = false;
    bool isBotOnline = false;
};
/// Seconds until a reply of the bot becomes visible. `tuning` may be null.
int GenerateBotTurnRandomizedDelay(const BotTurnDelayTuning* tuning, const BotDelayFacts& match,
                                   client::Random& random);

/// A delay that one bot keeps for a while, so that it seems to have habits. It goes before
/// GenerateBotTurnRandomizedDelay.
struct AssignedBotDelay {
    int seconds = 0;
    bool isNew = false; // to be remembered with SetBotDelayCommand
};
/// `tuning` is the first entry whose requirements the player meets. None when it hands out no delays.
std::optional<AssignedBotDelay> TryGetExperimentalBotDelay(const BotDelayTuning& tuning, const BotDelayState& assigned,
                                                           std::int64_t bot, int recentMatchesCompleted, Time now);

/// Of matches on boards made for developers.
constexpr int DeveloperBotDelay = 5;

} // namespace game
