#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Options for a new match. Without `Opponent` any player or bot may join.
struct NewMatch {
    std::string Source; // what led to the match, for analytics
    MatchOptions Options;
    std::int64_t Opponent = 0;
    std::string RematchOf;
    /// Whether the match makes sense only against `Opponent`, as a rematch does. This only affects the title of the
    /// error message if the match cannot begin.
    bool RequiresThisOpponent = false;
    bool ShowsLoadingScreen = true; // shows the loading screen until the match has begun
};
/// Begins an online match that the player has requested. First checks that the player has enough gems for the buy-in. A
/// player with many matches must also watch a video. Reports errors to the player. Returns the match's id; empty if
/// none has begun.
inline platform::DetachedTask<std::string> (*BeginNewMatch)(NewMatch newMatch) =
    [](NewMatch) -> platform::DetachedTask<std::string> { co_return ""; };

/// Implements "Play now" buttons: opens the first listed match that waits for the player's move, else begins a new
/// match. Only opens matches for which `filter` returns true, e.g. `&Match::IsClassicMatch`; an empty filter allows
/// all.
inline platform::DetachedTask<void> (*PlayMatchNow)(std::string source, std::function<bool(const Match&)> filter) =
    [](std::string, std::function<bool(const Match&)>) -> platform::DetachedTask<void> { co_return; };

} // namespace client
