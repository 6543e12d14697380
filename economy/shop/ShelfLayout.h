#pragma once

#include "economy/shop/ShopContents.h"
#include "ui/lists/ScrollingListView.h"

namespace client {

class ShopItemView;
using game::ShopItems;

struct ShopItemCellData : ListCellData {
    std::shared_ptr<const game::ShopItem> Item;
};

/// Page that shows the items of one shelf in a vertical list.
class ShelfLayout : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const ShopItems& items);
    /// Updates the items, for example after a purchase. Keeps the scroll position if the items are the same as before.
    void Update(const ShopItems& items);
    bool HasItem(std::string_view itemId) const;
    /// Scrolls to the item, if it is on the page.
    void ScrollTo(std::string_view itemId);

private:
    ShopItems shownItems;
    platform::Ref<ScrollingListView> List;
};

/// List cell that can show any item of the shop. Loads the layout that the item needs.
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
