#pragma once

#include "app/util/Lists.h"
#include "state/Commands.h"

namespace game {

// The word jumble: a word a day from Monday to Saturday, and on Sunday a phrase of the letters that they gave.

constexpr int jumblePhraseRound = 6;

/// Returns the start of the week: Monday's local midnight.
Time WordJumbleWeekStart(Time now);
/// Returns today's round, 0 on Monday.
int WordJumbleRound(Time now);
/// Returns the next local midnight.
Time NextWordJumbleRound(Time now);

const WordJumbleComponent& WordJumbleTuning(const LivePlayer& player);
/// Returns the player's state of this week, or a new, unsaved one if the stored state is of another week. A change of
/// time zone does not end the week.
WordJumbleState WordJumbleWeek(const Player& player, Time now);
inline bool IsJumbleRoundCompleted(const WordJumbleState& week, int round) {
    return client::Contains(week.completed_rounds(), round);
}

/// Starts the week and today's round, unless they have already started. All other commands apply to the started round,
/// whatever the time.
PlayerCommand CreateWordJumbleStartCommand();
/// An empty letter clears the tile.
PlayerCommand CreateWordJumbleSetLetterCommand(std::string letter, int index);
PlayerCommand CreateWordJumbleHintCommand(int index, std::string letter, int cost);
/// Buys a missed letter. `index` counts the letters of the week.
PlayerCommand CreateWordJumbleRevealCommand(int index, int cost);
/// Rewards a round only once, even if the command is resent.
PlayerCommand CreateWordJumbleRoundCompleteCommand();
void AddWordJumbleCommands(CommandTable& commands);

} // namespace game
