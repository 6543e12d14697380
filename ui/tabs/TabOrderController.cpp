#include "ui/tabs/TabOrderController.h"

namespace client {

void TabOrderController::Describe(platform::Description& d) {
    d.Bind<&TabOrderController::Objects>();
    d.Optional<&TabOrderController::ReOrderTabs>();
}

void TabOrderController::ReOrderTabs(const std::string& state) {
    for (const StateSwitchObjects& order : Objects) {
        if (order.Name != state) continue;
        for (const auto& tab : order.Objects | std::views::reverse)
            if (tab) tab->SetAsFirstSibling();
    }
}

} // namespace client
