#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"

namespace client {

/// Add this to each badge that announces something new: only the first `MaxNewsBadges()` of them are visible.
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
