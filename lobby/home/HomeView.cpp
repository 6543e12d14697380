#include "lobby/home/HomeView.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "lobby/home/HomeCards.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"
#include "state/FeatureHooks.h"

namespace client {

void HomeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&HomeView::PlayerBar, &HomeView::CardStrip, &HomeView::LobbyView, &HomeView::OnNewMatchClicked,
           &HomeView::OnShopClicked>();
}

void HomeView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    PlayerBar->Init();
    CardStrip->Init();
    LobbyView->Init([this](const std::string& matchId) {
        if (Scene().InputEnabled()) WrapErrors(dynamic_cast<LobbyScene&>(Scene()).OpenMatch(matchId));
    });
}

void HomeView::OnShowing(bool) {
    LobbyView->ReloadMatches();
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Main);
}

void HomeView::OnNewMatchClicked() {
    if (Scene().InputEnabled()) WrapErrors(dynamic_cast<LobbyScene&>(Scene()).PlayNewMatch("new_practice"));
}

void HomeView::OnShopClicked() { WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default)); }

} // namespace client
