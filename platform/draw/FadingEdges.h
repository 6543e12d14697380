#pragma once

#include "platform/scene/Description.h"

namespace platform {

/// Fades the content of a ClipArea towards each edge that hides more of it. Every ScrollView has one.
class FadingEdges : public Component {
public:
    static void Describe(Description& d) { d.Optional<&FadingEdges::content>(); }

    Ref<Node> content;

private:
    bool IsLook() const override { return true; }
};

} // namespace platform
