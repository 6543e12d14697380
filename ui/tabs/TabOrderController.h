#pragma once

#include "ui/widgets/StateSwitch.h"

namespace client {

/// Puts tabs in another order. In layouts like a StateSwitch: each state names the tabs that come first, one after
/// another.
class TabOrderController : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void ReOrderTabs(const std::string& state);

private:
    std::vector<StateSwitchObjects> Objects;
};

} // namespace client
