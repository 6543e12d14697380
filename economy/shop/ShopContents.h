#pragma once

#include "state/Commands.h"
#include "state/Requirements.h"

namespace game {

using ShopItems = std::vector<std::shared_ptr<const ShopItem>>;

/// One shelf of a shop with its items in display order. Most items belong to the content, and their pointers do not own
/// them.
struct ShopShelfContents {
    std::string Name;
    const ShopShelf* Shelf = nullptr;
    ShopItems Items;
};

/// Returns the shelves of a shop with all items, including current limited offers. If several items on a shelf have the
/// same id, only the one with the highest priority remains.
std::vector<ShopShelfContents> FetchShop(const LivePlayer& player, int shopEtid, Time now);
/// Replaces the product of each item by that of a current offer, if the offer gives at least as much for the same price
/// or less. Leaves out an item if an earlier one already sells the new product.
ShopItems ApplyCurrentOffers(const ShopItems& items, const LivePlayer& player, Time now);
/// Returns the shelves and items that this player can see and buy at `now`, with the changes that ApplyCurrentOffers
/// makes.
std::vector<ShopShelfContents> GetShopView(const LivePlayer& player, int shopEtid, Time now);

/// Returns the item with this id from any shelf, as the content defines it, without the changes that ApplyCurrentOffers
/// makes. Null if it is no longer on sale.
std::shared_ptr<const ShopItem> FindShopItem(const LivePlayer& player, int shopEtid, const std::string& itemId,
                                             Time now);

/// Returns the price in coins or other resources. Empty if the item has no such price, for example because it is sold
/// for real money.
RequirementList GetCost(const ShopItem& item, const LivePlayer& player, Time now);
std::string GetItemLayoutPath(const ShopItem& item, const LivePlayer& player, Time now);

/// Creates a command that takes the price of the item and grants its contents. The command's result lists the grants.
PlayerCommand CreatePurchaseShopItemCommand(const std::string& itemId, int shopEtid);
void AddShopCommands(CommandTable& commands);

} // namespace game
