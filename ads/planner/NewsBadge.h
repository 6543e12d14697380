#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"

namespace client {

/// Limits how many badges of the home screen announce something new. It belongs on each of them: `<Badge
/// with="NewsBadge" Order="2">`. Only the first `MaxNewsBadges()` badges are visible, the lowest order first; the next
/// one appears once the player has looked at the one before. Gifts for all players and offers count as news. Badges for
/// rewards that the player has earned do without this component and are always visible.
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
