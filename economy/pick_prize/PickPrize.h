#pragma once

#include "state/Commands.h"

namespace game {

// A game of stages. In each the player picks one of several cards: it wins a prize and leads to the next stage, or the
// game is lost. Leaving grants the prizes; after a loss the player may pay to repeat the stage. Then the game has a
// cooldown.

/// Returns the game's content; null if there is none.
const PickPrizeComponent* PickPrizeContent(const LivePlayer& player, int etid);
/// Returns the state of the player's game; a new one after the cooldown.
PickPrizeState GetPickPrize(const LivePlayer& player, int etid, Time now);

/// Whether a card can be picked now.
bool CanPick(const PickPrizeState& state, const PickPrizeComponent& content);
bool IsComplete(const PickPrizeState& state, const PickPrizeComponent& content);
/// Returns the price in coins after `times` earlier uses. Each step holds the price up to a number of uses; beyond the
/// last step, its price stays.
int PriceAfter(const google::protobuf::RepeatedPtrField<PickPrizePlayCost>& steps, int times);

/// Plays one stage. The result holds the prize, none for a losing card; there is no result if no card could be picked.
PlayerCommand CreatePickPrizeCommand(int etid, int stage);
/// Pays to repeat a lost stage.
PlayerCommand CreatePickPrizeRetryCommand(int etid, int coinCost);
/// Grants the prizes, unless the game is lost, and starts the cooldown. Repeating it grants nothing.
PlayerCommand CreatePickPrizeExitCommand(int etid);
/// Ends the cooldown. A cost of 0 means that a video has paid.
PlayerCommand CreatePickPrizePlayAgainCommand(int etid, int coinCost);
void AddPickPrizeCommands(CommandTable& commands);

} // namespace game
