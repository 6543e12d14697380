#pragma once

#include "platform/widgets/ScrollView.h"

namespace client {

/// A scroll view whose layout also hears when a finger begins to drag it and lets it go:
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
