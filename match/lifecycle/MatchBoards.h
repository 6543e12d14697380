#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// Returns what is wrong with a board that came from another device; none for a valid board.
std::optional<std::string> FindBoardFault(const game::QuibbletGameState& state);
/// Corrects the player ids in the board. If the board was stored before the opponent joined the match, it does not
/// contain the opponent's id yet.
void ReconcileMatchData(const Match& match, game::QuibbletGameState& state);

/// Loads, caches and stores the boards of online matches. Callers get a copy of a board. Changes to the copy have no
/// effect until StoreMatchData is called.
class MatchBoards : public platform::Object {
public:
    /// Whether the boards of new matches are stored inside the match. Otherwise each board has a URL of its own.
    static bool ShouldStoreStateOnMatches();

    using State = std::optional<game::QuibbletGameState>;
    /// Loads the match's board. Returns none if the board is unavailable or invalid.
    platform::Task<State> FetchMatchState(Match match, bool skipCache = false);
    /// Whether FetchMatchState has found the match's current board missing or invalid. The opponent's next turn may
    /// bring a valid board.
    bool IsBoardUnusable(const Match& match) const;
    /// Returns the match's board if that needs no request to the service; else null.
    const game::QuibbletGameState* GetCachedGameState(const Match& match) const;
    /// Stores the match's new board. Returns whether that succeeded. If `StoreGameStateOnMatch` is set, the service
    /// gets the board only with the caller's next request for the match, such as PassTurn.
    platform::Task<bool> StoreMatchData(Match& match, const game::QuibbletGameState& state);

private:
    struct GameStateCacheRecord {
        game::QuibbletGameState GameState;
        platform::Seconds CachedOn;
    };
    void CacheGameState(const Match& match, game::QuibbletGameState state);
    platform::Task<bool> Upload(Match match, std::string bytes);

    std::map<std::string, GameStateCacheRecord> cachedGameState; ///< keyed by match and turn
    std::set<std::string> unusableBoards;                        ///< missing or invalid boards, by the same keys
};

} // namespace client
