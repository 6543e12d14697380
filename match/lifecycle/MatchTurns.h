#pragma once

#include "match/lifecycle/MatchBoards.h"
#include "services/social/matches/MatchManager.h"

namespace client {

/// How handing a turn to the service ended.
struct PassTurnResult {
    bool WasSuccessful = false;
    bool DidTimeOut = false;
    int ErrorCode = 0;
    /// The match has gone on without this turn, perhaps because somebody gave up: it has to be shown anew.
    bool IsOutdated = false;
    /// An earlier try had arrived, perhaps with other letters, and may have been answered since.
    bool HadArrived = false;
    std::optional<Match> MatchState; ///< as the service has it now
};

/// Who ends a match before its last turn.
enum class GivenUpBy {
    Player,   // who loses it once both have played
    Opponent, // he has let it wait too long
    Nobody    // it is taken away, and counts for neither side
};

/// What happens to a match with others from its first turn to its end. Each turn arrives once: whoever tries again
/// after a lost answer learns first whether it was there already.
class MatchTurns : public platform::Object {
public:
    MatchTurns(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), boards(std::move(boards)) {}

    using Result = platform::Errand<PassTurnResult>;
    /// The state has the turn already. For a computer's turn that is due, `isBotTurn`.
    Result PassTurn(Match match, game::QuibbletGameState state, TurnTexts texts, BotAnswer bot = {},
                    bool isBotTurn = false);
    /// The winner is 0 for a draw.
    Result CompleteMatch(Match match, game::QuibbletGameState state, std::int64_t winningPlayer,
                         std::string completeDescription, TurnTexts texts, BotAnswer bot = {});
    /// Stores what has changed without ending the turn.
    platform::Errand<bool> UpdateMatchState(Match match, game::QuibbletGameState state);
    /// Shown at once, and taken back if it fails. Whether the match is over: one that would count goes on when only
    /// somebody else than the player ends it.
    platform::Errand<bool> ConcedeMatch(Match match, GivenUpBy by = GivenUpBy::Player);
    platform::Task<MatchAnswer> ExtendMatch(const Match& match, int extendBy, std::string extendReason);

private:
    /// The turn, if it is there though we never heard of it.
    platform::Task<std::optional<PassTurnResult>> FindArrived(Match match);
    platform::Errand<PassTurnResult> Send(Match match, platform::Task<MatchAnswer> answer);
    platform::Task<void> TellOfLateAnswer(std::string matchId, platform::Task<MatchAnswer> answer);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
    std::set<std::pair<std::string, int>> counted; ///< turns that arrived: who left and came back may send one twice
    std::set<std::string> unsure;                  ///< matches whose last turn was sent without an answer
};

/// Into the player's record: once for each match that has ended, wherever that was noticed.
void LogMatchCompleteIfRequired(const Match& match, const game::QuibbletGameState& state);

} // namespace client
