#pragma once

#include "platform/input/PointerEvents.h"

namespace client {

/// Opens the URL of a `<link=…>` in the node's text when the player taps it.
class LinkOpener : public platform::Component, public platform::PointerClickHandler {
public:
    static void Describe(platform::Description&) {}
    void OnPointerClick(platform::PointerEvent& event) override;
};

} // namespace client
