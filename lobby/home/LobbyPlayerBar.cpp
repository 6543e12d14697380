#include "lobby/home/LobbyPlayerBar.h"

#include "content/KnownETs.h"
#include "platform/scene/Description.h"
#include "ui/PlayerIcons.h"

namespace client {

void LobbyPlayerBar::Describe(platform::Description& d) {
    d.Bind<&LobbyPlayerBar::ProfileIcon, &LobbyPlayerBar::Coins, &LobbyPlayerBar::Gems>();
}

void LobbyPlayerBar::Init() {
    Coins->Init(game::KnownETs::Coins);
    Gems->Init(game::KnownETs::ResourceGems);
    LoadCannedAvatarIcon("Fox", *ProfileIcon); // as on the board
}

} // namespace client
