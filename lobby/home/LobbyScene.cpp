#include "lobby/home/LobbyScene.h"

#include "app/Restart.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/HomeView.h"
#include "lobby/home/MatchView.h"

namespace client {

using platform::Task;

Task<void> LobbyScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    for (const auto& [id, layout] : HomeEntries::Get().Screens()) AddScreen(id, layout);
    co_await BaseScene::Setup(std::move(arguments));
    co_await ShowScreenAsync(HomeViewId, true);
}

HomeView& LobbyScene::Home() { return dynamic_cast<HomeView&>(*GetScreenView(HomeViewId)); }

Task<void> LobbyScene::OnDisplayed() {
    HomeEntries::Get().tabIsWanted.Add(*this, &LobbyScene::SelectTab);
    HomeEntries::Get().promptIsDue.Add(*this, [] { HomePrompts::Get().LookAgain(); });
    HomePrompts::Get().Arrive(HomeArrival::Start);
    co_return;
}

bool LobbyScene::IsAtHome() const {
    const auto* home = dynamic_cast<const HomeView*>(GetActiveScreenView());
    return InputEnabled() && home && home->IsHomeTabActive();
}

void LobbyScene::SelectTab(const std::string& tabName, const std::string& source) { Home().SelectTab(tabName, source); }

void LobbyScene::OnBackAtHome() {
    HomePrompts::Get().Arrive(std::exchange(wasInMatch, false) ? HomeArrival::AfterMatch : HomeArrival::Return);
}

Task<void> LobbyScene::CleanUp() {
    if (ScreenView* screen = GetActiveScreenView()) co_await screen->Hide(false, true);
}

Task<void> LobbyScene::HandleBackToNullScene() { co_await ShowScreenAsync(HomeViewId, false, true); }

void LobbyScene::OnEscapePressed() {
    if (!InputEnabled()) return;
    ScreenView* screen = GetActiveScreenView();
    if (!screen || !screen->OnEscapePressed()) BaseScene::OnEscapePressed();
}

Task<void> LobbyScene::OpenMatch(std::string matchId) {
    const InputLock lock(*this);
    co_await BeginShowScreenAsync(MatchViewId, std::make_shared<MatchViewParams>(std::move(matchId)));
    wasInMatch = true;
}

Task<void> LobbyScene::PlayNewMatch(std::string source) {
    const InputLock lock(*this);
    const std::string matchId = co_await MatchView::BeginMatch(std::move(source));
    if (matchId.empty())
        RestartGame(); // which looks for the boards once more
    else
        co_await OpenMatch(matchId);
}

} // namespace client
