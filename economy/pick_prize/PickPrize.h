#pragma once

#include "state/Commands.h"

namespace game {

// The player picks one of several cards in each stage. A card contains a prize or ends the stage with a loss. The
// player can pay to repeat a lost stage; the first stage can be repeated for free.

/// Returns the settings of this "pick a prize" game; null if there are none.
const PickPrizeComponent* PickPrizeContent(const LivePlayer& player, int etid);
/// Returns the state of the player's game. After the cooldown, returns the state of a new game.
PickPrizeState GetPickPrizeState(const LivePlayer& player, int etid, Time now);

/// Whether a card can be picked now. After a loss, the player first has to pay for a retry, except in the first stage.
bool CanPick(const PickPrizeState& state, const PickPrizeComponent& content);
bool IsComplete(const PickPrizeState& state, const PickPrizeComponent& content);
/// Returns the price in coins for another retry or another game. Looks up `previousUses` in the price list `steps`.
int PriceAfter(const google::protobuf::RepeatedPtrField<PickPrizePlayCost>& steps, int previousUses);

/// Picks a card. The result contains the prize, or no prize for the losing card.
PlayerCommand CreatePickPrizeCommand(int etid, int stage);
/// Pays to repeat a lost stage.
PlayerCommand CreatePickPrizeRetryCommand(int etid, int coinCost);
/// Leaves the game: grants the prizes unless the game is lost, and starts the cooldown. A second call grants nothing.
PlayerCommand CreatePickPrizeExitCommand(int etid);
/// Ends the cooldown early. A cost of 0 means that the player has watched a video instead.
PlayerCommand CreatePickPrizePlayAgainCommand(int etid, int coinCost);
void AddPickPrizeCommands(CommandTable& commands);

} // namespace game
