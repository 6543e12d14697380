#pragma once

#include "platform/scene/Component.h"

namespace client {

/// A header above the first row of a list. It scrolls with the rows. If its height changes, the rows move accordingly.
class ListHeader : public platform::Component {
private:
    void OnLateFrame() override;
};

} // namespace client
