#pragma once

#include "ui/widgets/StateSwitch.h"

namespace client {

/// Moves certain tabs to the front, depending on the state that is passed to ReOrderTabs. In layouts, it is written
/// like a StateSwitch: each state lists the tabs that come first, in their order.
class TabOrderController : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void ReOrderTabs(const std::string& state);

private:
    std::vector<StateSwitchObjects> Objects;
};

} // namespace client
