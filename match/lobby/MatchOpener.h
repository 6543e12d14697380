#pragma once

#include "match/lifecycle/MatchStarter.h"
#include "ui/ScreenView.h"

namespace client {

/// What the screen with the board is shown with.
struct MatchViewParams : BaseScreenViewParams {
    MatchViewParams(StartedMatchResult match, bool showChat) : Started(std::move(match)), ShowChat(showChat) {}
    StartedMatchResult Started;
    bool ShowChat; ///< what was said comes first
};

/// A match to open, wherever it is kept. For one that costs gems the player pays first. None when he
/// does not, or when its board cannot be had, which he has been told then.
platform::Errand<std::optional<StartedMatchResult>> LoadMatch(std::string matchId);

/// What a new match is to be. Without an opponent whoever is there takes the other side.
struct NewMatch {
    std::string Source; // what led to it, for analytics
    MatchWish Wish;
    std::int64_t Opponent = 0;
    std::string RematchOf;
    bool IsCovered = true; // the loading screen lies over everything meanwhile
};
/// The one way into a match with others: asks for a video where more matches cost one, looks at the gems, and tells
/// what went wrong. The id of the match; empty when none has begun.
platform::Errand<std::string> BeginNewMatch(NewMatch wanted);
/// Begins one against whoever is there, without a service against the computer, and opens it.
platform::Errand<void> PlayNewMatch(std::string source);
/// What "play now" does on the screen of a feature: goes on with the first match of his list that waits for his
/// move, else begins a new one. A feature that counts only some matches says which: `&Match::IsClassicMatch`.
platform::Errand<void> PlayMatchNow(std::string source, std::function<bool(const Match&)> counts = {});
/// The same once more with the same opponent.
NewMatch RematchOf(const Match& match);

} // namespace client
