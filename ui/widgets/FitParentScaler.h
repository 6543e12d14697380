#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Scales its node to the largest size that fits into the parent. The aspect ratio does not change.
class FitParentScaler : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnLateFrame() override; // runs late in the frame, after the layout has set both sizes

    bool expand = true, shrink = true;
    platform::Vec2 ownSize{-1, -1}, parentSize{-1, -1}; // sizes of the node and its parent at the last update
};

} // namespace client
