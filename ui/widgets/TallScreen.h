#pragma once

#include "platform/scene/Description.h"

namespace client {

/// Fills its parent with a screen that was drawn for phones: where the parent is lower than the screen needs, as on a
/// tablet, everything in it becomes smaller instead, and has more room to its sides. Pages of rows leave that free.
class TallScreen : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&TallScreen::minHeight, &TallScreen::above, &TallScreen::widest>();
    }

private:
    void OnCreated() override { Fit(); }
    void OnFrame() override { Fit(); }
    void Fit();

    float minHeight = 2400;
    float above = 0; // stays free for what the phone itself shows there
    float widest = 1e6f;
    platform::Vec2 lastRoom{-1, -1};
};

} // namespace client
