#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Scales its node as a whole so that it just fits into the parent.
class FitParentScaler : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override; // once the layout has given both their sizes

    bool expand = true, shrink = true;
    platform::Vec2 ownSize{-1, -1}, parentSize{-1, -1}; // as last seen
};

} // namespace client
