#pragma once

#include "services/social/matches/Match.h"

namespace client {

/// Why a board that came from elsewhere cannot be shown or played; nothing for a sound one.
std::optional<std::string> FindBoardFault(const game::QuibbletGameState& state);
/// Somebody may have joined since the board was stored: its players are those of the match.
void ReconcileMatchData(const Match& match, game::QuibbletGameState& state);

/// Where the boards of matches with others are kept: in the match itself, or at an address of its own. Those read
/// lately are remembered. Everybody gets a copy: what he does to it is his own affair until it is stored.
class MatchBoards : public platform::Object {
public:
    /// New matches keep their boards themselves.
    static bool ShouldStoreStateOnMatches();

    using State = std::optional<game::QuibbletGameState>;
    /// None, and logged, when it cannot be had or is broken.
    platform::Task<State> FetchMatchState(Match match, bool skipCache = false);
    /// Whether it is lost, or was there and could not be played. The opponent's next turn may bring another one.
    bool IsRefused(const Match& match) const;
    /// What is at hand without asking anybody.
    const game::QuibbletGameState* GetCachedGameState(const Match& match) const;
    /// Puts the board into the match, or at its address. An action of the match then says that it is there.
    platform::Task<bool> StoreMatchData(Match& match, const game::QuibbletGameState& state);

private:
    struct GameStateCacheRecord {
        game::QuibbletGameState GameState;
        platform::Seconds CachedOn;
    };
    void CacheGameState(const Match& match, game::QuibbletGameState state);
    platform::Task<bool> Upload(Match match, std::string bytes);

    std::map<std::string, GameStateCacheRecord> cachedGameState; ///< by match and turn
    std::set<std::string> refused;                               ///< likewise
};

} // namespace client
