#pragma once

#include "platform/input/PointerEvents.h"

namespace client {

/// Opens the web address behind a tapped `<link=…>` of the node's text.
class LinkOpener : public platform::Component, public platform::PointerClickHandler {
public:
    static void Describe(platform::Description&) {}
    void OnPointerClick(platform::PointerEvent& event) override;
};

} // namespace client
