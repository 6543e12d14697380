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
/// The match; else why the service refused, or 0 when it was no reason of its own.
using CreateMatchResult = std::expected<StartedMatchResult, int>;

struct MatchWish {
    std::string difficulty, locale, format{"Default"}, gameMeta;
    int stakes = 0;
    bool forceBotMatch = false;
    /// For developers: a board that is almost done, with the player far ahead or far behind.
    std::optional<bool> isAlmostWon = {};
};

/// How many the player has, of which he may have only so many. A challenge that he has not answered is none yet.
int CountMatchesToPlay(const MatchManager& service);

/// Finds an opponent and begins: the board is made on the device of whoever has the first turn. Each match begins once:
/// whoever tries again after a lost answer gets the one that was made all the same.
class MatchStarter : public platform::Object {
public:
    MatchStarter(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), boards(std::move(boards)) {}

    using Result = platform::Errand<CreateMatchResult>;
    /// Begins a match against whoever waits already, a computer, or somebody who comes later.
    Result BeginMatch(MatchWish wish);
    /// Begins a match against one player. `source` says what led to it, for analytics.
    Result CreateCustomMatch(std::int64_t opponentId, std::string source, MatchWish wish, std::string invitationId = {},
                             std::string rematchId = {});
    Result BeginRematch(Match match, std::string difficulty);
    /// Deals the board of a match that nobody has begun.
    Result StartMatch(Match match, std::optional<MatchParticipant> opponent, MatchWish wish, bool takeFirstMove);

    /// Throws for who begins a duel with a computer; nobody does so more than five times in a row.
    static bool IsNextDuelMatchBotFirst();
    /// Whether a computer may take the other side.
    bool WantsBotMatch(const MatchWish& wish) const;

private:
    /// What all ways have in common. Nobody in particular when the opponent is 0.
    Result Begin(std::int64_t opponentId, WantedMatch wanted, MatchWish wish);
    Result Try(std::int64_t opponentId, WantedMatch wanted, MatchWish wish);
    /// Takes a seat in a match that somebody else began.
    Result AddPlayerToMatch(Match match);
    /// Nobody shall wait for a match that does not begin. Why it does not: the service may not have heard of it.
    platform::Errand<int> TakeAway(Match match, game::Refusal reason);
    /// For a match that costs gems. None when they could not be paid: then the match does not begin.
    platform::Errand<std::expected<Match, int>> BuyIn(Match match);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
    /// Ids of requests that have not led to a match yet, by what was wanted: the same once more is the same request.
    std::map<std::string, std::string> openTries;
};

} // namespace client
