#pragma once

#include "platform/scene/Component.h"

namespace client {

/// A header in a list's content. It scrolls with the rows, which begin below its current height.
class ListHeader : public platform::Component {
private:
    void OnLateFrame() override;
};

} // namespace client
