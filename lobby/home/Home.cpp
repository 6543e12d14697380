#include "lobby/home/Home.h"

#include "lobby/home/HomeStrip.h"
#include "lobby/home/HomeView.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"
#include "lobby/home/MatchView.h"

namespace client {

void RegisterHome(Features& features) {
    features.Widget<HomeStrip>();
    features.Widget<HomeView>();
    features.Widget<LobbyPlayerBar>();
    features.Widget<MatchListEntry>();
    features.Widget<MatchListHeader>();
    features.Widget<MatchListItem>();
    features.Widget<MatchLobbyView>();
    features.Widget<MatchView>();
    features.Layout<LobbyScene>("SceneElements/LobbyScene/LobbyScene");
}

} // namespace client
