#pragma once

#include "state/FeatureHooks.h"
#include "ui/tabs/TabButton.h"

namespace client {

/// A button in the tab bar that opens the shop above the current page, instead of switching to another page.
class ShopTabButton : public TabButton {
public:
    static void Describe(platform::Description& d) { TabButton::Describe(d); }
    void OnClicked() override { WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default)); }
};

} // namespace client
