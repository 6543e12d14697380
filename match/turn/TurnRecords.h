#pragma once

#include "analytics/Stats.h"
#include "match/rules/TurnScoring.h"
#include "match/turn/BoardPart.h"

namespace client {

/// Reports the events of the board to the player's record and to analytics.
class TurnRecords : public BoardPart {
public:
    void LogMatchStarted();
    void LogTurnSubmitted();
    /// Returns the command that records the turn. Enqueue it as soon as the turn is stored.
    game::PlayerCommand CreateTurnTakenCommand(const game::ScoredTurn& scored) const;
    /// Reports the player's turn to analytics, and counts the turns without power-ups, which the reminder about
    /// power-ups depends on. Call GetMatchProperties() for `properties` before the next turn begins, since the model
    /// then resets the values of this turn.
    void LogTurnCompleted(const game::ScoredTurn& scored, int trashedLetters, bool hadHelp, StatsProps properties);
    /// Logs whether the player leaves an unfinished duel after being asked for confirmation. `hasSubmissionFailed` is
    /// true if the player leaves because the turn could not be sent.
    void LogDuelLeaveChoice(bool leaves, bool hasSubmissionFailed) const;
    /// Only in an experiment: repairs lost or duplicated letters, and reports the repair to analytics. `turnOwner` is
    /// "player" after the player's turn, and "practise" after the bot's.
    void RepairLetters(game::QuibbletGameState& state, std::string turnOwner) const;

    /// Returns the match's analytics properties. If `source` is "start", they also say how the player began the match.
    StatsProps GetMatchProperties(std::string_view source = {}) const;

    static void Describe(platform::Description&) {}
};

} // namespace client
