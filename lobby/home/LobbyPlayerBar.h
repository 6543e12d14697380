#pragma once

#include "ui/widgets/ResourceWidget.h"

namespace client {

/// The player's picture and what he can spend.
class LobbyPlayerBar : public platform::Component {
public:
    /// Once: the widgets in it follow the player by themselves.
    void Init();
    static void Describe(platform::Description& d);

private:
    platform::Ref<platform::Node> ProfileIcon;
    platform::Ref<ResourceWidget> Coins, Gems;
};

} // namespace client
