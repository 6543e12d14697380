#pragma once

#include "state/Commands.h"

namespace game {

// A game of stages. In each the player picks one of some cards: it wins a prize and leads on, or the game is lost. What
// he has won is his when he leaves; who has lost may pay to play the stage again. Then the game rests.

/// The game's record. Null for content without one.
const PickPrizeComponent* PickPrizeContent(const LivePlayer& player, int etid);
/// How his game stands; a new one once the old has rested.
PickPrizeState GetPickPrize(const LivePlayer& player, int etid, Time now);

/// Whether a card can be picked now.
bool CanPick(const PickPrizeState& state, const PickPrizeComponent& content);
bool IsComplete(const PickPrizeState& state, const PickPrizeComponent& content);
/// In coins, after so many times: the first step that reaches them, else the last.
int PriceAfter(const google::protobuf::RepeatedPtrField<PickPrizePlayCost>& steps, int times);

/// Plays one stage. Its result tells the prize, none for a lost pick; there is no result where nothing could be picked.
PlayerCommand CreatePickPrizeCommand(int etid, int stage);
/// After a loss: pays, and the stage can be played again.
PlayerCommand CreatePickPrizeRetryCommand(int etid, int coinCost);
/// Gives what was won, unless the game is lost, and lets it rest. A second time gives nothing.
PlayerCommand CreatePickPrizeExitCommand(int etid);
/// Ends the rest. Without a price a video has paid.
PlayerCommand CreatePickPrizePlayAgainCommand(int etid, int coinCost);
void AddPickPrizeCommands(CommandTable& commands);

} // namespace game
