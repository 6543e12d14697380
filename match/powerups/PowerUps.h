#pragma once

#include "ui/Payment.h"

namespace game {

class CommandTable;

/// Deducts a power-up, or any other resource, that was used. `source` names the purpose for analytics.
PlayerCommand CreateDeductPowerupCommand(int etid, int quantity, std::string source);
/// Records that the player has used a second chance, which brings wrong letters back into the tray.
PlayerCommand CreateSecondChanceUsedCommand();
void AddPowerUpCommands(CommandTable& commands);

} // namespace game

namespace client {

/// A tool that the player may use in the middle of a puzzle, such as a hint.
struct PowerUp {
    int Etid;
    std::string Name; // name of its button, by which tutorials find it
    /// Prefix of the player's flags for the button. For example, a flag with this prefix and "_disabled" disables the
    /// button.
    std::string Flag;
    /// Short name, such as "hint". Used in text keys and to find the power-up in the bar. Empty for the power-ups of
    /// solo modes.
    std::string Event;
};
/// Returns the description of a power-up. To add a power-up, add a row to the table in this function.
const PowerUp& GetPowerUp(int etid);

/// Whether the buttons show coin prices, so that a tap buys at once. Otherwise a dialog asks first.
bool AreCoinPricesShown();

/// Returns an offer for one use of the power-up. The player pays with an owned power-up, or with coins if there is
/// none. The commands in `effect` are saved together with the payment.
PaidOffer OfferUse(int etid, std::string source, std::vector<game::PlayerCommand> effect = {},
                   std::function<int(int coins)> changePrice = {});

} // namespace client
