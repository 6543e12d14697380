#include "lobby/home/HomeView.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "lobby/home/HomeStrip.h"
#include "lobby/home/LobbyPlayerBar.h"
#include "lobby/home/LobbyScene.h"
#include "lobby/home/MatchLobbyView.h"
#include "lobby/HomeEntries.h"
#include "state/FeatureHooks.h"

namespace client {

void HomeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&HomeView::PlayerBar, &HomeView::Shortcuts, &HomeView::Pill, &HomeView::Cards, &HomeView::LobbyView,
           &HomeView::OnNewMatchClicked, &HomeView::OnShopClicked>();
}

void HomeView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    PlayerBar->Init();
    Shortcuts->Init([] { return HomeEntries::Get().Wanted<HomeShortcut>(); });
    Pill->Init([] {
        auto wanted = HomeEntries::Get().Wanted<HomePill>();
        wanted.resize(std::min<size_t>(wanted.size(), 1)); // one reminder at a time
        return wanted;
    });
    Cards->Init([] { return HomeEntries::Get().Wanted<HomeCard>(); });
    LobbyView->Init([this](const std::string& matchId) {
        if (Scene().InputEnabled()) WrapErrors(dynamic_cast<LobbyScene&>(Scene()).OpenMatch(matchId));
    });
}

void HomeView::OnShowing(bool) {
    LobbyView->ReloadMatches();
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Main);
}

void HomeView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (back) dynamic_cast<LobbyScene&>(Scene()).OnBackAtHome();
}

void HomeView::OnNewMatchClicked() {
    if (Scene().InputEnabled()) WrapErrors(dynamic_cast<LobbyScene&>(Scene()).PlayNewMatch("new_practice"));
}

void HomeView::OnShopClicked() { WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default)); }

} // namespace client
