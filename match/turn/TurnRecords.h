#pragma once

#include "analytics/Stats.h"
#include "match/rules/TurnScoring.h"
#include "match/turn/BoardPart.h"

namespace client {

/// Tells the player's record and analytics what happens on the board.
class TurnRecords : public BoardPart {
public:
    void LogMatchStarted();
    void LogTurnSubmitted();
    /// For the player's record, as soon as the turn is stored.
    game::PlayerCommand DescribeTurnTaken(const game::ScoredTurn& scored) const;
    /// `properties`: of the match, from before the next turn began.
    void LogTurnCompleted(const game::ScoredTurn& scored, int trashedLetters, bool hadHelp, StatsProps properties);
    /// In a duel that is not over the player was asked whether he goes, or his turn did not arrive.
    void LogDuelLeft(bool leaves, bool hasSubmissionFailed) const;
    /// An experiment: letters that were lost or doubled are put right, and counted. `whose`: the turn that was played.
    void RepairLetters(game::QuibbletGameState& state, std::string whose) const;

    /// What analytics know a match by. `source` is "start" when it begins.
    StatsProps GetMatchProperties(std::string_view source = {}) const;

    static void Describe(platform::Description&) {}
};

} // namespace client
