#pragma once

#include "state/Commands.h"

namespace game {

// The tile shop has free gems, a tile style for coins or gems, and a tile style for real money. Each of the three is
// renewed after its own period.

/// Returns null if the player has no tile shop.
const ShopTileComponent* FindTileShop(const LivePlayer& player, Time now);

/// Returns when the next premium tile style will be offered. None if the player has never seen the tile shop.
std::optional<Time> NextPremiumTile(const LivePlayer& player, Time now);
/// Returns when the next period after `after` starts. If `start` is in local time, the periods start at that time of
/// the player's time zone. None if the content sets no length for the period.
std::optional<Time> NextPeriodStart(const Date& start, int periodSeconds, Time after);

bool IsFreeGemDue(const LivePlayer& player, Time now);

/// Returns the command that chooses new tile styles; none while the old ones are still on offer.
std::optional<PlayerCommand> CreateShopTileSelectCommand(const LivePlayer& player, Time now);
PlayerCommand CreateShopTileRedeemCommand(ShopTileRedeemType type);
void AddTileShopCommands(CommandTable& commands);

} // namespace game
