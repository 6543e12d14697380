#pragma once

#include "state/Commands.h"

namespace game {

// A game with several stages. In each stage the player picks one of several cards. A winning card gives a prize and
// leads to the next stage; the losing card ends the game. After a loss the player may pay to repeat the stage. The
// prizes are granted when the player leaves the game without a loss. Then a cooldown starts.

/// Returns the content of this game; null if there is none.
const PickPrizeComponent* PickPrizeContent(const LivePlayer& player, int etid);
/// Returns the state of the player's game. After the cooldown, returns the state of a new game.
PickPrizeState GetPickPrizeState(const LivePlayer& player, int etid, Time now);

/// Whether a card can be picked now.
bool CanPick(const PickPrizeState& state, const PickPrizeComponent& content);
bool IsComplete(const PickPrizeState& state, const PickPrizeComponent& content);
/// Returns the price in coins for repeating a stage, or for starting another game, if the player has already done so
/// `previousUses` times. The first step whose `value` is at least `previousUses` sets the price; if there is none, the
/// last step does.
int PriceAfter(const google::protobuf::RepeatedPtrField<PickPrizePlayCost>& steps, int previousUses);

/// Picks a card in a stage. The result holds the prize, or no prize for the losing card. There is no result if no card
/// can be picked now.
PlayerCommand CreatePickPrizeCommand(int etid, int stage);
/// Pays to repeat a lost stage.
PlayerCommand CreatePickPrizeRetryCommand(int etid, int coinCost);
/// Leaves the game: grants the prizes unless the game is lost, and starts the cooldown. A second call grants nothing.
PlayerCommand CreatePickPrizeExitCommand(int etid);
/// Ends the cooldown early. A cost of 0 means that the player has watched a video instead.
PlayerCommand CreatePickPrizePlayAgainCommand(int etid, int coinCost);
void AddPickPrizeCommands(CommandTable& commands);

} // namespace game
