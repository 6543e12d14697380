#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Shrinks a screen that was designed for phones if its parent is not tall enough, as on a tablet.
class TallScreen : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&TallScreen::minHeight, &TallScreen::topMargin, &TallScreen::maxWidth>();
    }

private:
    void OnCreated() override { Fit(); }
    void OnFrame() override { Fit(); }
    void Fit();

    float minHeight = 2400;
    float topMargin = 0; // height that is kept free at the top, for the phone's status bar
    float maxWidth = 1e6f;
    platform::Vec2 lastParentSize{-1, -1};
};

} // namespace client
