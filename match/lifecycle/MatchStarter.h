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
/// Else the service's reason, or 0 when it was none of its own.
using CreateMatchResult = std::expected<StartedMatchResult, int>;

/// More matches than the player may have at once.
constexpr int TooManyMatches = 16001;
/// The buy-in could not be paid.
constexpr int BuyInFailed = 90010;

struct MatchWish {
    std::string difficulty, locale, format{"Default"}, gameMeta;
    int stakes = 0;
    bool forceBotMatch = false;
};

/// Finds an opponent and begins: the board is made on the device of whoever has the first turn.
class MatchStarter : public platform::Object {
public:
    MatchStarter(std::shared_ptr<MatchManager> service, std::shared_ptr<MatchBoards> boards)
        : service(std::move(service)), boards(std::move(boards)) {}

    using Result = platform::Errand<CreateMatchResult>;
    /// Against whoever waits already, a computer, or somebody who comes later.
    Result BeginMatch(MatchWish wish);
    /// Against one player. `source` says what led to it, for analytics.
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
    /// Takes a seat in a match that somebody else began.
    Result AddPlayerToMatch(Match match);
    /// For a match that costs gems. None when they could not be paid: then the match does not begin.
    platform::Errand<std::optional<Match>> BuyIn(Match match);

    std::shared_ptr<MatchManager> service;
    std::shared_ptr<MatchBoards> boards;
};

} // namespace client
