#pragma once

#include "match/rules/PracticeMatches.h"

namespace client {

/// A match as lists and boards see it, wherever it is kept.
struct Match {
    std::string UniqueId;
    std::string Level; // the id of its crossword
    std::string Status{game::MatchInProgress};
    std::string Difficulty;
    std::string Mode = "Practice";
    std::string Source; // the feature that started it
    std::string GameEndDescription;
    std::vector<std::int64_t> Players;
    std::int64_t ActivePlayer = -1;
    std::int64_t LastMoveOn = 0; // Unix seconds
    int TurnCount = 0;

    // --- The computer's part, for matches that live on the device.
    bool IsPractice = false;
    game::LocalMatchType LocalType = game::LocalMatchType::Practice;
    std::string OpponentName, OpponentIcon; // empty: the usual bot
    int BotDifficultyEtid = 0;

    bool IsComplete() const { return Status == game::MatchComplete; }
    bool IsMiniMatch() const { return Difficulty == "Mini"; }
};

/// The record's board goes its own way: whoever changes it stores it with a command.
Match ToMatch(const game::PracticeMatch& record, std::int64_t currentPlayer);

} // namespace client
