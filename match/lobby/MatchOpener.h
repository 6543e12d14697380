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

/// Loads a match. If its buy-in is not paid yet, asks the player to pay it. Returns none if the player declines, or if
/// the match cannot be loaded.
platform::DetachedTask<std::optional<StartedMatchResult>> LoadMatch(std::string matchId);

/// Begins an online match and returns its id; an empty id if no match has begun.
platform::DetachedTask<std::string> CheckAndBeginMatch(NewMatch newMatch);
/// Begins a match against a random player or a bot, and opens it. While the game is offline, the opponent is always a
/// bot.
platform::DetachedTask<void> PlayNewMatch(std::string source);
/// Opens a match that waits for the player's move and that `filter` accepts. If there is none, begins a new match.
platform::DetachedTask<void> PlayWaitingMatch(std::string source, std::function<bool(const Match&)> filter);
/// Returns the options for a rematch.
NewMatch RematchOf(const Match& match);

} // namespace client
