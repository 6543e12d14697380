#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// Options for a new match. Without `Opponent` any player or bot may join.
struct NewMatch {
    std::string Source; // what led to the match, for analytics
    MatchOptions Options;
    std::int64_t Opponent = 0;
    std::string RematchOf;
    /// True for a rematch or a match with a friend. Only affects the title of the error message if the match cannot
    /// begin.
    bool RequiresThisOpponent = false;
    bool ShowsLoadingScreen = true; // shows the loading screen until the match has begun
};
/// Begins an online match and returns its id; empty if none has begun. RegisterMatchScreens sets this function and
/// PlayMatchNow.
inline platform::DetachedTask<std::string> (*BeginNewMatch)(NewMatch newMatch) =
    [](NewMatch) -> platform::DetachedTask<std::string> { co_return ""; };

/// Opens the first match that waits for the player's move and passes `filter`, or else begins a new one.
inline platform::DetachedTask<void> (*PlayMatchNow)(std::string source, std::function<bool(const Match&)> filter) =
    [](std::string, std::function<bool(const Match&)>) -> platform::DetachedTask<void> { co_return; };

} // namespace client
