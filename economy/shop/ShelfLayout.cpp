#include "economy/shop/ShelfLayout.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/shop/ShopItemView.h"
#include "platform/scene/Assets.h"
#include "ui/DialogAnimations.h"
#include "ui/UIUtils.h"

namespace client {

void ShelfLayout::Describe(platform::Description& d) { d.Bind<&ShelfLayout::List>(); }

void ShelfLayout::Render(const ShopItems& items) {
    List->CellHeightCallback = [](const ListCellData& cell) {
        return dynamic_cast<const ShopItemCellData&>(cell).Item->item_height();
    };
    ListItems cells;
    for (const auto& item : items) {
        auto cell = std::make_shared<ShopItemCellData>();
        cell->Item = item;
        cells.push_back(std::move(cell));
    }
    shownItems = items;
    List->Init();
    List->Populate(std::move(cells));
}

void ShelfLayout::Update(const ShopItems& items) {
    // Compares ids, since the objects of limited-time offers are created anew for each update.
    const auto isSame = [](const auto& one, const auto& other) {
        return one->item_id() == other->item_id() && one->iap_entity_template_id() == other->iap_entity_template_id();
    };
    if (std::ranges::equal(items, shownItems, isSame)) return List->Refresh();
    Render(items);
    IgnoreTapsBriefly(); // another item may have moved under the player's finger
}

bool ShelfLayout::HasItem(std::string_view itemId) const {
    return std::ranges::any_of(shownItems, [&](const auto& item) { return item->item_id() == itemId; });
}

void ShelfLayout::ScrollTo(std::string_view itemId) {
    const auto found =
        std::ranges::find(shownItems, itemId, [](const auto& item) { return std::string_view(item->item_id()); });
    if (found != shownItems.end() && found != shownItems.begin())
        List->JumpToDataIndex(int(found - shownItems.begin()));
}

void ShopListVerticalItemContainer::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&ShopListVerticalItemContainer::Container>();
}

void ShopListVerticalItemContainer::OnNewDataReceived() {
    const auto& item = DataAs<ShopItemCellData>().Item;
    const std::string path = game::GetItemLayoutPath(*item, *GameState::Player, GameTime::Now());
    if (!loadedItem || path != loadedPath) {
        DestroyAllChildren(*Container);
        platform::Node* itemNode = platform::Assets::Get().Create(path, Container.Get());
        if (!itemNode) return;
        SetParent(*itemNode, *Container, true);
        loadedItem = itemNode->Get<ShopItemView>();
        loadedPath = path;
    }
    if (loadedItem) loadedItem->Render(item);
}

void ShopListVerticalItemContainer::Refresh() {
    if (loadedItem) loadedItem->Render(DataAs<ShopItemCellData>().Item);
}

} // namespace client
