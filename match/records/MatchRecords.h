#pragma once

#include "state/Commands.h"

namespace game {

// What the player's record keeps of his matches and turns: how many there were, and how good.

struct StartedMatch {
    std::string id, difficulty;
    std::int64_t opponentId = 0;
    bool isBot = false;
    bool isPvp = false; // not one that lives on the device
    int opponentWinStreak = 0;
};
PlayerCommand CreateLogMatchStartedCommand(const StartedMatch& match);

struct TakenTurn {
    int totalScore = 0;
    int numMultipliers = 0; // bonus cells of any kind
    int numWords = 0;
    int lettersPlaced = 0; // right ones
    std::string difficulty;
    bool incFeatureTurns = true;     // brings features nearer that unlock by turns
    bool skipTurnsCompleted = false; // one of the tutorial's: counted apart
};
PlayerCommand CreateLogTurnTakenCommand(const TakenTurn& turn);

void AddMatchRecordCommands(CommandTable& commands);

} // namespace game
