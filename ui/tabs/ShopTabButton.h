#pragma once

#include "state/FeatureHooks.h"
#include "ui/tabs/TabButton.h"

namespace client {

/// Stands among the tabs, but opens the shop over whatever page is shown.
class ShopTabButton : public TabButton {
public:
    static void Describe(platform::Description& d) { TabButton::Describe(d); }
    void OnClicked() override { WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default)); }
};

} // namespace client
