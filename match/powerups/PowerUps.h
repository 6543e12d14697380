#pragma once

#include "ui/Payment.h"

namespace game {

class CommandTable;

/// Deducts a power-up, or any other resource, that was used. `source` says for what, for analytics.
PlayerCommand CreateDeductPowerupCommand(int etid, int quantity, std::string source);
/// Records a second chance for a turn. After too many in a day there is none for a while.
PlayerCommand CreateSecondChanceUsedCommand();
void AddPowerUpCommands(CommandTable& commands);

} // namespace game

namespace client {

/// A helper that the player may use in the middle of a puzzle.
struct PowerUp {
    int Etid;
    std::string Name; // name of its button, for lessons
    /// Prefix of the player's flags that change the button: "_qty_visible", "_disabled", "_force_enabled", "_known".
    std::string Flag;
    /// Its name in view events and lessons.
    std::string Event;
};
/// To add a power-up, add a row to the table in this function.
const PowerUp& GetPowerUp(int etid);

/// Whether the buttons show coin prices, so that a tap buys at once. Otherwise a dialog asks first.
bool AreCoinPricesShown();

/// Offers one use, which costs a power-up that the player holds, else coins. `effect` is saved together with the
/// payment. `changePrice` is for puzzles with other prices than the usual ones.
PaidOffer OfferUse(int etid, std::string source, std::vector<game::PlayerCommand> effect = {},
                   std::function<int(int coins)> changePrice = {});

} // namespace client
