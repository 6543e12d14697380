#pragma once

#include "state/Commands.h"
#include "state/Requirements.h"

namespace game {

using ShopItems = std::vector<std::shared_ptr<const ShopItem>>;

/// One shelf of a shop with what stands on it, in order. Items belong to the content, or to this list alone.
struct ShopShelfContents {
    std::string Name;
    const ShopShelf* Shelf = nullptr;
    ShopItems Items;
};

/// All shelves, by priority and then by name. An id stands once on a shelf: of several items the one with the highest
/// priority, else the last.
std::vector<ShopShelfContents> FetchShop(const LivePlayer& player, int shopEtid, Time now);
/// Packs for which a running offer asks less are sold at its price, and once.
ShopItems AtTodaysPrices(const ShopItems& items, const LivePlayer& player, Time now);
/// What the player may see of it, at today's prices.
std::vector<ShopShelfContents> GetShopView(const LivePlayer& player, int shopEtid, Time now);

/// The item that a purchase would get; none once it is no longer sold.
std::shared_ptr<const ShopItem> FindShopItem(const LivePlayer& player, int shopEtid, const std::string& itemId,
                                             Time now);

/// What an item costs in resources. Empty: it cannot be bought for any.
RequirementList GetCost(const ShopItem& item, const LivePlayer& player, Time now);
std::string GetItemLayoutPath(const ShopItem& item, const LivePlayer& player, Time now);

/// Pays and gives. The answer tells what was given.
PlayerCommand CreatePurchaseShopItemCommand(const std::string& itemId, int shopEtid);
void AddShopCommands(CommandTable& commands);

} // namespace game
