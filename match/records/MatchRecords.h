#pragma once

#include "state/Commands.h"

namespace game {

// Commands that count the player's matches and turns.

struct StartedMatch {
    std::string id, difficulty;
    std::int64_t opponentId = 0;
    bool isBot = false;
    bool isPvp = false; // an online match, even if the opponent is a bot
    int opponentWinStreak = 0;
};
PlayerCommand CreateLogMatchStartedCommand(const StartedMatch& match);

struct TurnRecord {
    int totalScore = 0;
    int numMultipliers = 0; // number of multiplier cells and bonus cells together
    int numWords = 0;
    int lettersPlaced = 0; // letters that were placed correctly
    std::string difficulty;
    bool incFeatureTurns = true;     // whether the turn counts towards unlocking features
    bool skipTurnsCompleted = false; // true for turns of tutorial matches, which are counted separately
};
PlayerCommand CreateLogTurnTakenCommand(const TurnRecord& turn);

void AddMatchRecordCommands(CommandTable& commands);

} // namespace game
