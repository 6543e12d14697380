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
    /// After something was bought: the list stays where it is as long as it has the same items.
    void Update(const ShopItems& items);
    bool Has(std::string_view itemId) const;
    /// An unknown item changes nothing.
    void ScrollTo(std::string_view itemId);

private:
    ShopItems shown;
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
