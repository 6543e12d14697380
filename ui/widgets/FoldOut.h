#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Signal.h"

namespace client {

/// Makes the back key close a drawer or menu first, and the page only when the key is pressed again. Put this component
/// on the drawer or menu.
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
