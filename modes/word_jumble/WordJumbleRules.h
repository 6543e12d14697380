#pragma once

#include "app/util/Lists.h"
#include "state/Commands.h"

namespace game {

// The word jumble: a word a day from Monday to Saturday, and on Sunday a phrase of the letters that they gave.

constexpr int jumblePhraseRound = 6;

/// The last Monday's midnight by the player's clock.
Time WordJumbleWeekStart(Time now);
/// Today's round: 0 on Monday.
int WordJumbleRound(Time now);
/// The coming midnight.
Time NextWordJumbleRound(Time now);

const WordJumbleComponent& WordJumbleTuning(const LivePlayer& player);
/// The player's record of this week; a new one, which nobody keeps yet, when his is of another. A journey to another
/// time zone moves the week's beginning, but not the player out of his week.
WordJumbleState WordJumbleWeek(const Player& player, Time now);
inline bool IsJumbleRoundCompleted(const WordJumbleState& week, int round) {
    return client::Contains(week.completed_rounds(), round);
}

/// Begins the week and the day's round; within the same round it changes nothing. All others go on with the round that
/// was begun, whatever the clock says by then.
PlayerCommand CreateWordJumbleStartCommand();
/// No letter clears the tile.
PlayerCommand CreateWordJumbleSetLetterCommand(std::string letter, int index);
PlayerCommand CreateWordJumbleHintCommand(int index, std::string letter, int cost);
/// Buys a letter that the player has missed, by its place among those of the week.
PlayerCommand CreateWordJumbleRevealCommand(int index, int cost);
/// A round pays once, however often it is completed.
PlayerCommand CreateWordJumbleRoundCompleteCommand();
void AddWordJumbleCommands(CommandTable& commands);

} // namespace game
