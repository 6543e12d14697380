#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Fills its parent with a screen designed for phones. If the parent is not tall enough, as on a tablet, scales the
/// content down, which leaves more room at the sides. `maxWidth` limits how much of that is used.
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
    float topMargin = 0; // kept free at the top, for the phone's status bar
    float maxWidth = 1e6f;
    platform::Vec2 lastParentSize{-1, -1};
};

} // namespace client
