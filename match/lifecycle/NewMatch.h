#pragma once

#include "match/lifecycle/MatchStarter.h"

namespace client {

/// What a new match is to be. Without an opponent whoever is there takes the other side.
struct NewMatch {
    std::string Source; // what led to it, for analytics
    MatchWish Wish;
    std::int64_t Opponent = 0;
    std::string RematchOf;
    bool IsPersonal = false; // he wants this opponent and nobody else: then he learns when that one cannot be had
    bool IsCovered = true;   // the loading screen lies over everything meanwhile
};
/// The one way into a match with others: asks for a video where more matches cost one, looks at the gems, and tells
/// what went wrong. The id of the match; empty when none has begun.
inline platform::Errand<std::string> (*BeginNewMatch)(NewMatch wanted) = [](NewMatch) -> platform::Errand<std::string> {
    co_return "";
};

/// What "play now" does on the screen of a feature: goes on with the first match of his list that waits for his move,
/// else begins a new one. A feature that counts only some matches says which: `&Match::IsClassicMatch`.
inline platform::Errand<void> (*PlayMatchNow)(std::string source, std::function<bool(const Match&)> counts) =
    [](std::string, std::function<bool(const Match&)>) -> platform::Errand<void> { co_return; };

} // namespace client
