#include "lobby/home/LobbyPlayerBar.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "state/LivePlayer.h"
#include "ui/PlayerIcons.h"

namespace client {

void LobbyPlayerBar::Describe(platform::Description& d) {
    d.Bind<&LobbyPlayerBar::ProfileIcon, &LobbyPlayerBar::Coins, &LobbyPlayerBar::Gems>();
}

void LobbyPlayerBar::Init() {
    Coins->Init(game::KnownETs::Coins);
    Gems->Init(game::KnownETs::ResourceGems);
    WrapErrors(LoadPlayerProfileIcon({.PlayerId = GameState::Player->record.id()}, ProfileIcon));
}

} // namespace client
