#pragma once

#include "state/Commands.h"

namespace game {

/// The opponent in a practice match. Empty fields stand for the default bot.
struct PracticeOpponent {
    std::string name, icon;
    int botDifficultyEtid = 0;
};

struct NewPracticeMatch {
    LocalMatchType type = LocalMatchType::Practice;
    QuibbletGameState board;
    std::string id, difficulty;
    std::string source;               // where the player started the match, for analytics
    std::string turnDescription = {}; // shown in the match list
    std::string rematchOf = {};
    std::int64_t eventId = 0;
    PracticeOpponent opponent = {};
};

PlayerCommand CreateBeginPracticeMatchCommand(NewPracticeMatch match);
PlayerCommand CreateUpdatePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId,
                                               bool advanceTurnCounter, std::string moveDescription);
PlayerCommand CreateCompletePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId, bool didResign,
                                                 std::string completeDescription);
PlayerCommand CreateClearRecentPracticeMatchesCommand();
PlayerCommand CreateCompleteMiniMatchCommand();

void AddPracticeCommands(CommandTable& commands);

} // namespace game
