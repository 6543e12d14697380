#pragma once

#include "economy/shop/ShopContents.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

class ShopItemView;
using game::ShopItems;

struct ShopItemCellData : ListCellData {
    std::shared_ptr<const game::ShopItem> Item;
};

/// The page of one shelf: its items one below the other.
class ShelfLayout : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const ShopItems& items);
    /// Updates the items after a purchase; keeps the scroll position if they are the same.
    void Update(const ShopItems& items);
    bool HasItem(std::string_view itemId) const;
    /// Does nothing if the item is not on the page.
    void ScrollTo(std::string_view itemId);

private:
    ShopItems shownItems;
    platform::Ref<ScrollingListView> List;
};

/// A cell that shows an item with the layout that the item names.
class ShopListVerticalItemContainer : public ListCellItem {
public:
    static void Describe(platform::Description& d);
    void Refresh() override;

private:
    void OnNewDataReceived() override;

    platform::Ref<platform::Node> Container;
    platform::Ref<ShopItemView> loadedItem;
    std::string loadedPath;
};

} // namespace client
