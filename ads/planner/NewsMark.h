#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"

namespace client {

/// On each mark at home that says "something is new here": `<Badge with="NewsMark" Order="2">`. They speak up one after
/// the other, the lowest order first, and the next when the player has looked at the one before; `RoomForNews` says how
/// many do so at once. Gifts for everybody and offers are news as well; what he has won has none, and never waits.
class NewsMark : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Optional<&NewsMark::Order>(); }

private:
    void OnEnabled() override;
    void OnDisabled() override;

    int Order = 0;
    friend struct NewsMarks;
};

} // namespace client
