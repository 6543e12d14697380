#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace client {

/// On whatever opens over a part of a page or dialog: a drawer, a menu, a row of things to pick. "Back" closes it
/// before it leaves what lies below.
class FoldOut : public platform::Component {
public:
    /// Closes the uppermost one that is open on the page. Whether there was one.
    static bool CloseIn(const platform::Node& page);

    /// What closes it, where more is to be done than to hide it.
    platform::Signal<> back;

    static void Describe(platform::Description& d);

private:
    bool IsOpen() const;
    void Close();
};

} // namespace client
