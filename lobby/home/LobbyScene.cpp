#include "lobby/home/LobbyScene.h"

#include "app/Restart.h"
#include "lobby/home/HomePrompts.h"
#include "lobby/home/MatchView.h"

namespace client {

using platform::Task;

Task<void> LobbyScene::Setup(std::shared_ptr<BaseSceneArguments> arguments) {
    co_await BaseScene::Setup(std::move(arguments));
    co_await ShowScreenAsync(HomeViewId, true);
}

Task<void> LobbyScene::OnDisplayed() {
    HomeEntries::Get().promptIsDue.Add(*this, [] { HomePrompts::Get().LookAgain(); });
    HomePrompts::Get().Arrive(HomeArrival::Start);
    co_return;
}

bool LobbyScene::IsAtHome() const {
    const ScreenView* screen = GetActiveScreenView();
    return InputEnabled() && screen && screen->Id() == HomeViewId;
}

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
