#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"

namespace client {

/// Limits how many badges that announce something new are visible at the same time. Add it to each such badge.
class NewsBadge : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Optional<&NewsBadge::Order>(); }

private:
    void OnEnabled() override;
    void OnDisabled() override;

    int Order = 0;
    friend struct NewsBadges;
};

} // namespace client
