#pragma once

#include "match/lifecycle/NewMatch.h"
#include "ui/ScreenView.h"

namespace client {

/// Parameters of the screen with the board.
struct MatchViewParams : BaseScreenViewParams {
    MatchViewParams(StartedMatchResult match, bool showChat) : Started(std::move(match)), ShowChat(showChat) {}
    StartedMatchResult Started;
    bool ShowChat; ///< opens the chat first
};

/// Loads a match from the device or from the service. If it has a buy-in, the player pays that first. Returns none if
/// the player declines to pay. Also returns none if the board is unavailable, and then tells the player.
platform::DetachedTask<std::optional<StartedMatchResult>> LoadMatch(std::string matchId);

/// Begins an online match and returns its id; empty if none has begun. Set as the hook BeginNewMatch
/// (match/lifecycle/NewMatch.h).
platform::DetachedTask<std::string> CheckAndBeginMatch(NewMatch newMatch);
/// Begins a match against a random opponent, or offline against a bot, and opens it.
platform::DetachedTask<void> PlayNewMatch(std::string source);
/// Opens a match that waits for the player's move, else begins a new match. Set as the hook PlayMatchNow
/// (match/lifecycle/NewMatch.h).
platform::DetachedTask<void> PlayWaitingMatch(std::string source, std::function<bool(const Match&)> filter);
/// Returns the options for a rematch.
NewMatch RematchOf(const Match& match);

} // namespace client
