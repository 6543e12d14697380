#pragma once

#include "platform/core/Colour.h"
#include "platform/scene/Component.h"

namespace client {

/// Stands beside a button whose face turns pale while it cannot be pressed: what is white on it turns dark with it.
class OffText : public platform::Component {
public:
    static void Describe(platform::Description& d);

    platform::Colour textWhenOff = platform::black;

private:
    void OnFrame() override;

    bool isOff = false;
};

} // namespace client
