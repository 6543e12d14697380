#pragma once

#include "match/lifecycle/MatchBoards.h"
#include "services/social/matches/MatchManager.h"

namespace client {

class GameStakesManager;

/// A match that can be played, with its board.
struct StartedMatchResult {
    Match MatchState;
    game::QuibbletGameState GameState;
};
/// The new match or, on failure, the service's error code; 0 for any other failure.
using CreateMatchResult = std::expected<StartedMatchResult, int>;

struct MatchOptions {
    std::string difficulty, locale, format{"Default"}, gameMeta;
    int stakes = 0;
    bool forceBotMatch = false;
    /// For developers: creates a board that is almost complete. True puts the player far ahead, false far behind.
    std::optional<bool> isAlmostWon = {};
};

/// Returns the number of unfinished matches, which is limited. Does not count challenges that the player has not
/// answered.
int CountUnfinishedMatches(const MatchManager& service);

/// Starts online matches. If the service's response is lost, a retry returns the match that was already created.
class MatchStarter : public platform::Object {
public:
    MatchStarter(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), boards(std::move(boards)) {}

    using Result = platform::DetachedTask<CreateMatchResult>;
    /// Begins a match against a waiting player, a bot, or a player who joins later.
    Result BeginMatch(MatchOptions options);
    /// Begins a match against a given player. `source` names what led to the match, for analytics.
    Result CreateCustomMatch(std::int64_t opponentId, std::string source, MatchOptions options,
                             std::string invitationId = {}, std::string rematchId = {});
    Result BeginRematch(Match match, std::string difficulty);
    /// Creates the board of a new match and starts the match. If `takeFirstMove`, the bot takes the first turn.
    Result StartMatch(Match match, std::optional<MatchParticipant> opponent, MatchOptions options, bool takeFirstMove);

    /// Chooses at random whether the bot begins a duel. Neither side begins more than five times in a row.
    static bool IsNextDuelMatchBotFirst();
    bool ShouldRequestBot(const MatchOptions& options) const;

private:
    /// Begins a match. `opponentId` is 0 for any opponent. If the match that the service has found is already over,
    /// searches again for a limited time. After that, requests a bot if any opponent is allowed.
    Result Begin(std::int64_t opponentId, MatchRequest request, MatchOptions options);
    Result TryToBegin(std::int64_t opponentId, MatchRequest request, MatchOptions options);
    /// Loads the board of a match that the opponent or an earlier attempt has already started. If the board is invalid,
    /// cancels the match.
    Result AddPlayerToMatch(Match match);
    /// Cancels a match that cannot begin, so that the opponent does not wait. Returns `reason`, or a timeout error if
    /// the service did not confirm the cancellation.
    platform::DetachedTask<int> CancelUnstartedMatch(Match match, game::Refusal reason);
    /// Pays the buy-in if the match has one. On failure cancels the match and returns the error.
    platform::DetachedTask<std::expected<Match, int>> BuyIn(Match match);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
    /// Ids of requests for a new match, kept until the service has answered. The key consists of the request's
    /// parameters. A retry uses the same id.
    std::map<std::string, std::string> pendingRequestIds;
};

} // namespace client
