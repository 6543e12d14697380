#pragma once

#include "platform/core/Time.h"

namespace game {

class BeginPracticeMatchCommand;
class CompletePracticeMatchCommand;
class Player;
class UpdatePracticeMatchCommand;

/// Matches against the computer that live on the device alone, in the player's record. Besides the ordinary ones, three
/// modes keep their current match there, each under an id of its own.
constexpr std::string_view DuelsJourneyMatchId = "duels_journey";
constexpr std::string_view SurvivorMatchId = "survivor_mode";
constexpr std::string_view ThemedDailyMatchId = "themed_daily";

constexpr std::string_view MatchInProgress = "InProgress";
constexpr std::string_view MatchComplete = "Complete";

/// Replaces a match of the same id, and removes the one that this is the rematch of.
void BeginPracticeMatch(Player& player, const BeginPracticeMatchCommand& match, Time now);
/// Stores the board. A match that is gone stays gone, which is logged.
void UpdatePracticeMatch(Player& player, const UpdatePracticeMatchCommand& update, Time now);
/// Stores the final board and forgets all finished matches but the two latest. False when there is no such match.
bool CompletePracticeMatch(Player& player, const CompletePracticeMatchCommand& end, Time now);
void ClearRecentPracticeMatches(Player& player);
/// The very first match, on the smallest board, is over and paid. `boardVariant`: that of "mini_ftue_board".
void CompleteMiniMatch(Player& player, int boardVariant);

} // namespace game
