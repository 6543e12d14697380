#pragma once

#include "ui/widgets/StateSwitch.h"

namespace client {

class TabOrderController : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void ReOrderTabs(const std::string& state);

private:
    std::vector<StateSwitchObjects> Objects;
};

} // namespace client
