#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"

namespace client {

/// Limits how many badges on the home screen announce something new at the same time. Add it to each such badge:
/// `<Badge with="NewsBadge" Order="2">`. Only the first `MaxNewsBadges()` badges are visible, in ascending `Order`.
/// When the player has looked at one, the next one appears. Offers and gifts for all players count as news. Badges for
/// rewards that the player has earned do not use this component, so they are always visible.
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
