#pragma once

#include "platform/core/Time.h"

namespace client {
class Random;
}

namespace game {

class BotDelayState;
class BotDelayTuning;
class BotTurnDelayTuning;

/// Returns how many seconds a bot seems to think about its turn in a duel.
int GetBotTurnDelayForDuel(int turnCount, int botLetters, client::Random& random);

struct BotDelayContext {
    std::string_view mode;
    std::string_view difficulty;
    int turnCount = 0;
    int botLetters = 0;
    bool isDuel = false;
    bool isBotOnline = false;
};
/// Returns the seconds until the bot's reply becomes visible. `tuning` may be null.
int GenerateBotTurnRandomizedDelay(const BotTurnDelayTuning* tuning, const BotDelayContext& match,
                                   client::Random& random);

/// How long a bot takes to reply. Each bot keeps its delay for a while, so that it seems to have habits.
struct AssignedBotDelay {
    int seconds = 0;
    bool isNew = false; // whether the caller has to save the delay with SetBotDelayCommand
};
/// Returns the delay that is assigned to the bot, or else one from `tuning`. Returns none if `tuning` contains no delay
/// either.
std::optional<AssignedBotDelay> TryGetExperimentalBotDelay(const BotDelayTuning& tuning,
                                                           const BotDelayState& delayState, std::int64_t bot,
                                                           int recentMatchesCompleted, Time now);

/// The delay of bots on developer boards, in seconds.
constexpr int DeveloperBotDelay = 5;

} // namespace game
