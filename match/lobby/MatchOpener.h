#pragma once

#include "match/lifecycle/NewMatch.h"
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

/// Behind BeginNewMatch.
platform::Errand<std::string> CheckAndBeginMatch(NewMatch wanted);
/// Begins one against whoever is there, without a service against the computer, and opens it.
platform::Errand<void> PlayNewMatch(std::string source);
/// Behind PlayMatchNow.
platform::Errand<void> PlayWaitingMatch(std::string source, std::function<bool(const Match&)> counts);
/// Another match of this kind with the same opponent.
NewMatch RematchOf(const Match& match);

} // namespace client
