#pragma once

#include "platform/widgets/ScrollView.h"

namespace client {

/// A scroll view with events for the beginning and the end of a drag:
/// `<ScrollRectExtended onBeginDrag="HideKeyboard"/>`
class ScrollRectExtended : public platform::ScrollView {
public:
    static void Describe(platform::Description& d) {
        ScrollView::Describe(d);
        d.Event<&ScrollRectExtended::dragStarted>("onBeginDrag");
        d.Event<&ScrollRectExtended::dragEnded>("onEndDrag");
    }
};

} // namespace client
