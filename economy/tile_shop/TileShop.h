#pragma once

#include "state/Commands.h"

namespace game {

// The tile shop has free gems, a tile style for coins or gems, and a tile style for real money. Each of the three is
// renewed after its own period.

/// Returns the content of the tile shop; null if the player has not unlocked it.
const ShopTileComponent* FindTileShop(const LivePlayer& player, Time now);

/// Returns when the next tile style for real money will be offered; none if the tile shop is locked or was never
/// opened, or if the player owns all of these tile styles.
std::optional<Time> NextPremiumTile(const LivePlayer& player, Time now);
/// Returns the end of the period that contains the time `after`. The periods follow each other from `start`; for an
/// earlier time, returns the end of the first one. None if `periodSeconds` is not positive.
std::optional<Time> NextPeriodStart(const Date& start, int periodSeconds, Time after);

bool IsFreeGemDue(const LivePlayer& player, Time now);

/// Returns the command that chooses new tile styles. Returns none if the tile shop is locked, or if the current tile
/// styles are still for sale.
std::optional<PlayerCommand> CreateShopTileSelectCommand(const LivePlayer& player, Time now);
PlayerCommand CreateShopTileRedeemCommand(ShopTileRedeemType type);
void AddTileShopCommands(CommandTable& commands);

} // namespace game
