#pragma once

#include "platform/scene/Description.h"

namespace platform {

/// Beside a ClipArea: where the content behind it goes on beyond an edge, it fades there. Every ScrollView has one.
class FadingEdges : public Component {
public:
    static void Describe(Description& d) { d.Optional<&FadingEdges::content>(); }

    Ref<Node> content;

private:
    bool IsLook() const override { return true; }
};

} // namespace platform
