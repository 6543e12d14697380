#pragma once

#include "app/util/Lists.h"
#include "state/Commands.h"

namespace game {

// The word jumble has one round a day: a word from Monday to Saturday, and a phrase on Sunday.

constexpr int jumblePhraseRound = 6;

/// Returns the start of the week: Monday's local midnight.
Time WordJumbleWeekStart(Time now);
/// Returns the number of today's round, from 0 on Monday to 6 on Sunday.
int WordJumbleRound(Time now);
/// Returns the next local midnight.
Time NextWordJumbleRound(Time now);

const WordJumbleComponent& WordJumbleTuning(const LivePlayer& player);
/// Returns the player's state in this week's rounds. If the player has not played any of them yet, returns a new state,
/// which is not saved.
WordJumbleState WordJumbleWeek(const Player& player, Time now);
inline bool IsJumbleRoundCompleted(const WordJumbleState& week, int round) {
    return client::Contains(week.completed_rounds(), round);
}

/// Starts today's round. The commands below apply to the round that was started last, even after midnight.
PlayerCommand CreateWordJumbleStartCommand();
/// Enters a letter. An empty letter clears the tile.
PlayerCommand CreateWordJumbleSetLetterCommand(std::string letter, int index);
PlayerCommand CreateWordJumbleHintCommand(int index, std::string letter, int cost);
/// Buys a letter of a missed word. `index` is the letter's position among the letters for the phrase.
PlayerCommand CreateWordJumbleRevealCommand(int index, int cost);
/// Completes the round and grants its reward. Does so only once, even if the command is resent.
PlayerCommand CreateWordJumbleRoundCompleteCommand();
void AddWordJumbleCommands(CommandTable& commands);

} // namespace game
