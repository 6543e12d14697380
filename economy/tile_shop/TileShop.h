#pragma once

#include "state/Commands.h"

namespace game {

// Free gems, a tile for coins or gems and a tile for money, each for a while of its own.

/// None while the player has no tile shop.
const ShopTileComponent* FindTileShop(const LivePlayer& player, Time now);

/// When the next special tile comes; none for who has never seen the tile shop.
std::optional<Time> NextPremiumTile(const LivePlayer& player, Time now);
/// The first border of a period after a moment, by the player's own clock where the start is; none for a period without
/// a length.
std::optional<Time> NextPeriodStart(const Date& start, int periodSeconds, Time after);

bool IsFreeGemDue(const LivePlayer& player, Time now);

/// The command that puts up new tiles; none while the old ones may stay.
std::optional<PlayerCommand> CreateShopTileSelectCommand(const LivePlayer& player, Time now);
PlayerCommand CreateShopTileRedeemCommand(ShopTileRedeemType type);
void AddTileShopCommands(CommandTable& commands);

} // namespace game
