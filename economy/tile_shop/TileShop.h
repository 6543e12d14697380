#pragma once

#include "state/Commands.h"

namespace game {

// Free gems, a tile style for coins or gems, and one for money. Each is renewed after its own period.

/// Returns null if the player has no tile shop.
const ShopTileComponent* FindTileShop(const LivePlayer& player, Time now);

/// Returns when the next premium tile comes; none if the player has never seen the tile shop.
std::optional<Time> NextPremiumTile(const LivePlayer& player, Time now);
/// Returns the first start of a period after `after`, in local time if `start` is local; none if the period has no
/// length.
std::optional<Time> NextPeriodStart(const Date& start, int periodSeconds, Time after);

bool IsFreeGemDue(const LivePlayer& player, Time now);

/// Returns the command that chooses new tiles; none while the old ones remain.
std::optional<PlayerCommand> CreateShopTileSelectCommand(const LivePlayer& player, Time now);
PlayerCommand CreateShopTileRedeemCommand(ShopTileRedeemType type);
void AddTileShopCommands(CommandTable& commands);

} // namespace game
