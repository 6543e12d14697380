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

/// Stores a new match. Deletes the older match with the same id. If the new match is a rematch, also deletes the match
/// that it repeats.
void BeginPracticeMatch(Player& player, const BeginPracticeMatchCommand& command, Time now);
/// Stores the board. If `advance_turn_counter` is set, also counts a turn. Logs an error if the match no longer exists.
void UpdatePracticeMatch(Player& player, const UpdatePracticeMatchCommand& command, Time now);
/// Stores the final board of a match. Then deletes all finished practice matches except the latest two. Returns false
/// if the match does not exist.
bool CompletePracticeMatch(Player& player, const CompletePracticeMatchCommand& command, Time now);
void ClearRecentPracticeMatches(Player& player);
/// Records that a new player has completed the mini match, and deletes all practice matches. The mini match is a first
/// match on a tiny board, in the experiment "mini_ftue_board". `boardVariant` is the player's variant of this
/// experiment.
void CompleteMiniMatch(Player& player, int boardVariant);

} // namespace game
