#pragma once

#include "platform/scene/Description.h"

namespace client {

/// A dot that shows whether its page is the current one.
class CarouselDot : public platform::Component {
public:
    static void Describe(platform::Description& d) {
        d.Optional<&CarouselDot::ActiveState, &CarouselDot::InactiveState>();
    }
    void Toggle(bool on) {
        if (ActiveState) ActiveState->SetActive(on);
        if (InactiveState) InactiveState->SetActive(!on);
    }

private:
    platform::Ref<platform::Node> ActiveState, InactiveState;
};

} // namespace client
