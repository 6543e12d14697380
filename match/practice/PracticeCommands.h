#pragma once

#include "state/Commands.h"

namespace game {

/// Who plays the other side of a match on the device; nobody named: the usual bot.
struct PracticeOpponent {
    std::string name, icon;
    int botDifficultyEtid = 0;
};

PlayerCommand CreateBeginPracticeMatchCommand(LocalMatchType type, QuibbletGameState matchState, std::string uniqueId,
                                              std::string initialTurnDescription, std::string difficulty,
                                              std::string source, std::string rematchId = {}, std::int64_t eventId = 0,
                                              PracticeOpponent opponent = {});
PlayerCommand CreateUpdatePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId,
                                               bool advanceTurnCounter, std::string moveDescription);
PlayerCommand CreateCompletePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId, bool didResign,
                                                 std::string completeDescription);
PlayerCommand CreateClearRecentPracticeMatchesCommand();
PlayerCommand CreateCompleteMiniMatchCommand();

void AddPracticeCommands(CommandTable& commands);

} // namespace game
