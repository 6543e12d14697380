#pragma once

#include "ui/tabs/TabButton.h"

namespace client {

/// Stands among the tabs, but opens the shop over whatever page is shown.
class ShopTabButton : public TabButton {
public:
    static void Describe(platform::Description& d) { TabButton::Describe(d); }
    void OnClicked() override {
        if (OpenShop) OpenShop();
    }

    /// Set by the shop.
    static inline std::function<void()> OpenShop;
};

} // namespace client
