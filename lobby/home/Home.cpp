#include "lobby/home/Home.h"

#include "content/KnownETs.h"
#include "lobby/carousel/LobbyCarouselView.h"
#include "lobby/home/HomeButtonView.h"
#include "lobby/home/HomeStrip.h"
#include "lobby/home/HomeView.h"
#include "lobby/home/LobbyFeatureBar.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"
#include "lobby/home/MatchView.h"
#include "ui/UIManager.h"

namespace client {

void RegisterHome(Features& features) {
    features.Widget<HomeButtonView>();
    features.Widget<HomeStrip>();
    features.Widget<HomeView>();
    features.Widget<LobbyCarouselView>();
    features.Widget<LobbyFeatureBar>();
    features.Widget<LobbyPlayerBar>();
    features.Widget<MatchListEntry>();
    features.Widget<MatchListHeader>();
    features.Widget<MatchListItem>();
    features.Widget<MatchLobbyView>();
    features.Widget<MatchView>();
    features.Layout<HomeButtonView>("UI/Lobby/Shortcut");
    features.Layout<LobbyScene>("SceneElements/LobbyScene/LobbyScene");
    for (const int matches : {game::KnownETs::DuelMatches, game::KnownETs::FastMatches})
        HomeEntries::Get().Destination(matches, [](const std::string& source) {
            if (auto* scene = dynamic_cast<LobbyScene*>(ServiceLocator::UI->ActiveScene()))
                WrapErrors(scene->PlayNewMatch(source));
        });
}

} // namespace client
