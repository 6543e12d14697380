#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace client {

/// Put this component on anything that opens above part of a page or dialog, such as a drawer or a menu. The back key
/// then closes that part first, and the page only when it is pressed again.
class FoldOut : public platform::Component {
public:
    /// Closes the topmost open FoldOut of the page. Returns false if none was open.
    static bool CloseIn(const platform::Node& page);

    /// Emitted when the back key should close this part. If nothing is subscribed, the node is hidden.
    platform::Signal<> back;

    static void Describe(platform::Description& d);

private:
    bool IsOpen() const;
    void Close();
};

} // namespace client
