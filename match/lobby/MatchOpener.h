#pragma once

#include "match/lifecycle/NewMatch.h"
#include "ui/ScreenView.h"

namespace client {

/// Parameters of the screen with the board.
struct MatchViewParams : BaseScreenViewParams {
    MatchViewParams(StartedMatchResult match, bool showChat) : Started(std::move(match)), ShowChat(showChat) {}
    StartedMatchResult Started;
    bool ShowChat; ///< whether the chat is open when the screen appears
};

/// Loads a match from the device or from the service. If the match has a buy-in that the player has not paid, first
/// asks the player to pay it. Returns none if the player declines. Also returns none if the match cannot be loaded, and
/// then shows an error.
platform::DetachedTask<std::optional<StartedMatchResult>> LoadMatch(std::string matchId);

/// Begins an online match and returns its id. Returns an empty id if no match has begun. Features that do not depend on
/// this file call it through BeginNewMatch in match/lifecycle/NewMatch.h.
platform::DetachedTask<std::string> CheckAndBeginMatch(NewMatch newMatch);
/// Begins a match and opens it. The opponent is a random player, or a bot if the game is offline.
platform::DetachedTask<void> PlayNewMatch(std::string source);
/// Opens a match that waits for the player's move and that `filter` accepts. If there is none, begins a new match.
/// Features that do not depend on this file call it through PlayMatchNow in match/lifecycle/NewMatch.h.
platform::DetachedTask<void> PlayWaitingMatch(std::string source, std::function<bool(const Match&)> filter);
/// Returns the options for a rematch.
NewMatch RematchOf(const Match& match);

} // namespace client
