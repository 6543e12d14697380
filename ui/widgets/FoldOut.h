#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace client {

/// For anything that opens above part of a page or dialog: a drawer, a menu, a selection. The back key closes it before
/// the page.
class FoldOut : public platform::Component {
public:
    /// Closes the topmost one that is open on the page. Returns whether there was one.
    static bool CloseIn(const platform::Node& page);

    /// Emitted to close it. Without a subscriber, the node is hidden.
    platform::Signal<> back;

    static void Describe(platform::Description& d);

private:
    bool IsOpen() const;
    void Close();
};

} // namespace client
