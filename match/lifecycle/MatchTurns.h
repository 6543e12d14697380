#pragma once

#include "match/lifecycle/MatchBoards.h"
#include "services/social/matches/MatchManager.h"

namespace client {

/// The result of sending a turn to the service.
struct PassTurnResult {
    bool WasSuccessful = false;
    bool DidTimeOut = false;
    int ErrorCode = 0;
    /// The match has continued without this turn, e.g. because a player conceded. The caller must load the match again.
    bool IsOutdated = false;
    /// The service's board may differ from the submitted one, usually because an earlier attempt has already delivered
    /// the turn. The caller must load the board again.
    bool MustReloadBoard = false;
    std::optional<Match> MatchState; ///< the match as the service has it now
};

/// The reason why a match ends before its last turn.
enum class GivenUpBy {
    Player,   // the local player gives up, and loses if both players have taken a turn
    Opponent, // abandoned before both players had moved; shown as given up by the opponent
    Nobody    // the match is cancelled and counts for neither player
};

/// Sends the turns of online matches. Each turn reaches the service only once, even after a retry.
class MatchTurns : public platform::Object {
public:
    MatchTurns(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), boards(std::move(boards)) {}

    using Result = platform::DetachedTask<PassTurnResult>;
    /// Submits a turn, which `state` already contains. `isBotTurn`: the turn was taken by a bot, not by the player.
    Result PassTurn(Match match, game::QuibbletGameState state, TurnTexts texts, BotAnswer bot = {},
                    bool isBotTurn = false);
    /// Submits the last turn, which ends the match. `winningPlayer` is 0 for a draw.
    Result CompleteMatch(Match match, game::QuibbletGameState state, std::int64_t winningPlayer,
                         std::string completeDescription, TurnTexts texts, BotAnswer bot = {});
    /// Stores changes of the board without ending the turn.
    platform::DetachedTask<bool> UpdateMatchState(Match match, game::QuibbletGameState state);
    /// Ends the match before its last turn. Returns false if the service has not confirmed this; the match then goes
    /// on.
    platform::DetachedTask<bool> ConcedeMatch(Match match, GivenUpBy givenUpBy = GivenUpBy::Player);
    platform::Task<MatchResponse> ExtendMatch(const Match& match, int extendBy, std::string extendReason);

private:
    /// Checks whether an earlier attempt to send the turn has succeeded. Returns none if the turn has to be sent now,
    /// otherwise the result for PassTurn.
    platform::Task<std::optional<PassTurnResult>> FindDeliveredTurn(Match match);
    platform::DetachedTask<PassTurnResult> Send(Match match, platform::Task<MatchResponse> response);
    platform::Task<void> SignalLateResponse(std::string matchId, platform::Task<MatchResponse> response);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
    /// Match ids and turn counts of the turns for which PassTurn has reported success. It reports success only once for
    /// each turn.
    std::set<std::pair<std::string, int>> reportedTurns;
    /// Ids of the matches whose latest turn was sent without getting a response. The turn may have arrived
    /// nevertheless.
    std::set<std::string> unconfirmedMatches;
};

/// Records the result of a finished match in the player's record, once per match.
void LogMatchCompleteIfRequired(const Match& match, const game::QuibbletGameState& state);

} // namespace client
