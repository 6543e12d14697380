#pragma once

#include "state/Commands.h"

namespace game {

/// Who plays the other side of a match on the device; nobody named: the usual bot.
struct PracticeOpponent {
    std::string name, icon;
    int botDifficultyEtid = 0;
};

/// A match on the device, as it begins.
struct BegunPracticeMatch {
    LocalMatchType type = LocalMatchType::Practice;
    QuibbletGameState board;
    std::string id, difficulty;
    std::string source;               // what led to it, for analytics
    std::string turnDescription = {}; // stands in the list of matches
    std::string rematchOf = {};
    std::int64_t eventId = 0;
    PracticeOpponent opponent = {};
};

PlayerCommand CreateBeginPracticeMatchCommand(BegunPracticeMatch match);
PlayerCommand CreateUpdatePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId,
                                               bool advanceTurnCounter, std::string moveDescription);
PlayerCommand CreateCompletePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId, bool didResign,
                                                 std::string completeDescription);
PlayerCommand CreateClearRecentPracticeMatchesCommand();
PlayerCommand CreateCompleteMiniMatchCommand();

void AddPracticeCommands(CommandTable& commands);

} // namespace game
