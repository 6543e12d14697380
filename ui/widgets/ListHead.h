#pragma once

#include "platform/scene/Component.h"

namespace client {

/// On a node in a list's content: it rolls along before the first row, which leaves it the room that it needs at the
/// moment.
class ListHead : public platform::Component {
private:
    void OnLateFrame() override;
};

} // namespace client
