#pragma once

#include "ui/widgets/StateSwitch.h"

namespace client {

/// Changes the order of tabs by state. It is used in layouts like a StateSwitch: each state lists the tabs that come
/// first.
class TabOrderController : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void ReOrderTabs(const std::string& state);

private:
    std::vector<StateSwitchObjects> Objects;
};

} // namespace client
