#pragma once

#include "state/Commands.h"
#include "state/Requirements.h"

namespace game {

using ShopItems = std::vector<std::shared_ptr<const ShopItem>>;

/// One shelf of a shop and its items, in order. Each item is owned either by the content or by this list.
struct ShopShelfContents {
    std::string Name;
    const ShopShelf* Shelf = nullptr;
    ShopItems Items;
};

/// Returns all shelves, by priority and then by name. If items on a shelf share an id, the one with the highest
/// priority remains; of equal ones, the last.
std::vector<ShopShelfContents> FetchShop(const LivePlayer& player, int shopEtid, Time now);
/// Replaces packs by running offers that sell as much for less, and removes the duplicates.
ShopItems ApplyCurrentOffers(const ShopItems& items, const LivePlayer& player, Time now);
/// Returns the shelves and items that the player may see, at today's prices.
std::vector<ShopShelfContents> GetShopView(const LivePlayer& player, int shopEtid, Time now);

/// Returns the item that a purchase would get; null if it is no longer sold.
std::shared_ptr<const ShopItem> FindShopItem(const LivePlayer& player, int shopEtid, const std::string& itemId,
                                             Time now);

/// Returns the price in resources; empty if the item cannot be bought for any.
RequirementList GetCost(const ShopItem& item, const LivePlayer& player, Time now);
std::string GetItemLayoutPath(const ShopItem& item, const LivePlayer& player, Time now);

/// Pays for the item and grants its contents; the result lists the grants.
PlayerCommand CreatePurchaseShopItemCommand(const std::string& itemId, int shopEtid);
void AddShopCommands(CommandTable& commands);

} // namespace game
