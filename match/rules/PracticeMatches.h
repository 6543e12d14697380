#pragma once

#include "platform/core/Time.h"

namespace game {

class BeginPracticeMatchCommand;
class CompletePracticeMatchCommand;
class Player;
class UpdatePracticeMatchCommand;

/// Practice matches are played against bots, and stored in the player's record instead of by the service. Three game
/// modes keep their current match there too, each under a fixed id:
constexpr std::string_view DuelsJourneyMatchId = "duels_journey";
constexpr std::string_view SurvivorMatchId = "survivor_mode";
constexpr std::string_view ThemedDailyMatchId = "themed_daily";

constexpr std::string_view MatchInProgress = "InProgress";
constexpr std::string_view MatchComplete = "Complete";

/// Stores a new match. It replaces the match with the same id, and the match that it is a rematch of.
void BeginPracticeMatch(Player& player, const BeginPracticeMatchCommand& command, Time now);
/// Stores the board. Logs an error if the match no longer exists.
void UpdatePracticeMatch(Player& player, const UpdatePracticeMatchCommand& command, Time now);
/// Stores the final board and deletes all finished practice matches but the latest two. Returns false if there is no
/// such match.
bool CompletePracticeMatch(Player& player, const CompletePracticeMatchCommand& command, Time now);
void ClearRecentPracticeMatches(Player& player);
/// In the experiment "mini_ftue_board", new players first play a match on a tiny board. Records that this match is
/// complete, and deletes all practice matches. `boardVariant` is the player's variant of the experiment.
void CompleteMiniMatch(Player& player, int boardVariant);

} // namespace game
