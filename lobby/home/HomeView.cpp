#include "lobby/home/HomeView.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "lobby/home/HomeCards.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"

namespace client {

void HomeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&HomeView::PlayerBar, &HomeView::CardStrip, &HomeView::LobbyView, &HomeView::OnNewMatchClicked>();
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

} // namespace client
