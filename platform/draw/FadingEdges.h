#pragma once

#include "platform/scene/Description.h"

namespace platform {

/// Fades the content of a ClipArea towards each edge beyond which more content is hidden. Every ScrollView adds this
/// component to its node.
class FadingEdges : public Component {
public:
    static void Describe(Description& d) { d.Optional<&FadingEdges::content>(); }

    Ref<Node> content;

private:
    bool IsPartOfLook() const override { return true; }
};

} // namespace platform
