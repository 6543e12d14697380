#pragma once

#include "economy/shop/ShopContents.h"
#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"
#include "ui/tabs/TabContainer.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

class ShelfLayout;

/// The main shop: a tab for each shelf.
class ShopDialog : public AnswerDialog<game::ShopPurchaseResult> {
public:
    /// Ends when it is closed, with what the player did there. An open shop only turns to the page that is wanted.
    static game::FeatureHooks::Shopping Display(game::ShoppingContext context);
    static void Describe(platform::Description& d);

    /// Buys for coins or gems. Who has too little is led to the page that sells them.
    platform::Errand<void> BeginPurchase(std::shared_ptr<const game::ShopItem> item);
    /// Buys for money.
    platform::Errand<void> BeginPremiumPurchase(std::shared_ptr<const game::ShopItem> item);

private:
    void Show() override;
    void Close() override;
    void Rebuild();
    void AddShelf(const game::ShopShelfContents& shelf);
    void TurnTo(game::ShoppingContext context);
    platform::Errand<void> Celebrate(std::vector<game::Grant> given);

    platform::Ref<ResourceWidget> coins, gems;
    platform::Ref<TabContainer> Tabs;
    platform::Ref<platform::Node> ViewContainer;
    std::map<std::string, platform::Ref<ShelfLayout>> shelves;
    bool isBusy = false;
};

} // namespace client
