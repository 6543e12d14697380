#pragma once

#include "ui/Payment.h"

namespace game {

class CommandTable;

/// Takes what was used: a power-up, or any other resource. The source tells analytics what for.
PlayerCommand CreateDeductPowerupCommand(int etid, int quantity, std::string source);
/// Another try for a turn. After too many in a day there is none for a while.
PlayerCommand CreateSecondChanceUsedCommand();
void AddPowerUpCommands(CommandTable& commands);

} // namespace game

namespace client {

/// A helper that the player may use in the middle of a puzzle.
struct PowerUp {
    int Etid;
    std::string Name; // of its button, which lessons point at
    /// Begins the names of the player's flags that change its button: "_qty_visible", "_disabled", "_force_enabled",
    /// "_known".
    std::string Flag;
    /// What listeners hear when it is used, and lessons call it.
    std::string Event;
};
/// A new power-up is a new row there.
const PowerUp& GetPowerUp(int etid);

/// Coin prices stand on the buttons, and a tap buys at once. Otherwise a dialog asks first.
bool AreCoinPricesShown();

/// One use: the player gives one of those he holds, else coins. What it does to his record is saved with the payment.
/// `changePrice` is for puzzles that ask for more than the usual coins.
PaidOffer OfferUse(int etid, std::string source, std::vector<game::PlayerCommand> effect = {},
                   std::function<int(int coins)> changePrice = {});

} // namespace client
