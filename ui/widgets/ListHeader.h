#pragma once

#include "platform/scene/Component.h"

namespace client {

/// A header inside the scrolled content of a list. It scrolls with the rows. The first row starts below the header,
/// also when the header's height changes.
class ListHeader : public platform::Component {
private:
    void OnLateFrame() override;
};

} // namespace client
