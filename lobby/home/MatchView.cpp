#include "lobby/home/MatchView.h"

#include "ads/planner/InterstitialPlanner.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/Rematches.h"
#include "match/practice/PracticeStarter.h"
#include "match/QuibbletsGameboard.h"
#include "match/records/MatchResult.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/WackyMode.h"
#include "match/streaks/MatchStreak.h"
#include "match/waiting/MatchChat.h"
#include "modes/duel_journey/JourneyRedirects.h"
#include "state/FeatureHooks.h"
#include "state/FtueBoards.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

void MatchView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&MatchView::Gameboard>();
}

void MatchView::Init(BaseScene& scene, std::string id) {
    ScreenView::Init(scene, std::move(id));
    Gameboard->ExitChosen().Add(*this, [this](MatchExit exit) {
        if (exit == MatchExit::Lobby)
            Back();
        else
            WrapErrors(StartNextMatch(exit));
    });
}

Task<std::string> MatchView::BeginMatch(std::string source, std::string rematchOf, std::string difficulty) {
    if (difficulty.empty()) difficulty = PracticeStarter::ChosenDifficulty();
    const auto match = co_await PracticeStarter::Begin(std::move(difficulty), std::move(source), std::move(rematchOf));
    if (match) co_return match->UniqueId;
    co_await ShowMatchStartFailure();
    co_return "";
}

void MatchView::Render(StartedMatchResult match) {
    Gameboard->RenderGameboard(std::move(match.MatchState), std::move(match.GameState));
}

Task<void> MatchView::OnAboutToShow(std::shared_ptr<BaseScreenViewParams> parameters) {
    const auto& params = dynamic_cast<const MatchViewParams&>(*parameters);
    if (isPlaying) Gameboard->ExitMatchView(); // saves the turn, if the player opens another match from the board
    Render(params.Started);
    showChat = params.ShowChat;
    // Shows the board in the next frame, since creating it takes most of the current frame.
    co_await platform::NextFrame();
}

void MatchView::OnShowing(bool) {
    isPlaying = true;
    if (ServiceLocator::Sound) ServiceLocator::Sound->SwitchBGM(SoundManager::BGM_Game);
}

void MatchView::OnShown(bool back) {
    ScreenView::OnShown(back);
    Gameboard->StartGameLoop();
    if (std::exchange(showChat, false)) Gameboard->node->Get<MatchChat>()->ShowChat();
}

void MatchView::OnHidding(bool back) {
    ScreenView::OnHidding(back);
    if (std::exchange(isPlaying, false)) Gameboard->ExitMatchView();
}

bool MatchView::OnEscapePressed() {
    Gameboard->OnEscapePressed();
    return true;
}

void MatchView::Back() {
    if (!Scene().InputEnabled()) return;
    const Match& match = Gameboard->Model().Match();
    const bool mayRedirectToJourney = match.IsPractice ? match.LocalType == game::LocalMatchType::Practice
                                                       : !match.IsDuelMatch() || match.IsComplete();
    if (!mayRedirectToJourney || !RedirectToJourney(JourneyRedirect::Home)) WrapErrors(GoHome());
}

Task<void> MatchView::GoHome() {
    const InputLock lock(Scene());
    const Match& match = Gameboard->Model().Match();
    const bool isBeginner = game::GetFtueMatchCount(*GameState::Player, match.Difficulty) >= 0;
    if (const std::string mode = InterstitialModeOf(match); !mode.empty())
        co_await game::FeatureHooks::ShowInterstitial(mode);
    if (!FindRematchByOpponent(match)) // show no further ad or prompt if the opponent has begun a rematch
        co_await ShowDuePrompt(isBeginner ? Transition::FirstMatches : Transition::Between,
                               InterstitialContext::BackToLobby);
    const auto screenAfterMatch = MatchHooks::ScreensAfterMatch.find(match.LocalType);
    const bool opensOtherScreen = match.IsPractice && screenAfterMatch != MatchHooks::ScreensAfterMatch.end();
    const std::string screen = opensOtherScreen ? screenAfterMatch->second() : "";
    if (!opensOtherScreen)
        // Select the home tab, because the match may have been started from another page.
        HomeEntries::Get().tabRequested("HOME", "match");
    if (screen.empty())
        co_await Scene().HandleBackToNullScene();
    else
        co_await Scene().ShowScreenAsync(screen, false, true);
}

/// Whether the player still gets the predefined boards of the first matches.
static bool GetsFixedBoards() {
    return game::ShouldGetFtueBoard(*GameState::Player, PracticeStarter::ChosenDifficulty());
}

Task<void> MatchView::StartNextMatch(MatchExit exit) {
    if (!Scene().InputEnabled() || !co_await Gameboard->ConfirmLeavingDuel()) co_return;
    if (exit == MatchExit::NextMatch && RedirectToJourney(JourneyRedirect::NextMatch)) co_return;
    std::string nextMatchId = exit == MatchExit::NextMatch ? Gameboard->NextMatchId() : "";
    // No other match is left to continue with, for example because the next match has just ended.
    if (exit == MatchExit::NextMatch && nextMatchId.empty()) co_return co_await GoHome();
    const InputLock lock(Scene());
    const Match match = Gameboard->Model().Match();
    const bool isRematch = exit == MatchExit::Rematch;
    if (!match.IsPractice && nextMatchId.empty() && CanKeepStreak(match.Difficulty))
        co_await OfferToKeepStreak(match.Difficulty, true);
    const bool isOnlineMatch = !match.IsPractice || (!isRematch && OnlineMatches() && !GetsFixedBoards());
    if (nextMatchId.empty() && isOnlineMatch) {
        NewMatch newMatch{.Source = "game_over", .Options = {.difficulty = match.IsPractice ? "" : match.Difficulty}};
        if (const auto* mode = match.IsWackyMode() ? WackyMode::GetActiveMatchConfig() : nullptr)
            newMatch.Options.format = mode->match_format();
        nextMatchId = co_await BeginNewMatch(isRematch ? RematchOf(match) : std::move(newMatch));
    } else if (nextMatchId.empty()) {
        // Beginners get predefined boards, so the difficulty of the last match does not matter.
        const bool isBeginner =
            match.IsMiniMatch() || game::GetFtueMatchCount(*GameState::Player, match.Difficulty) >= 0;
        nextMatchId = co_await BeginMatch(isRematch ? "rematch" : "game_over", isRematch ? match.UniqueId : "",
                                          isRematch && !isBeginner ? match.Difficulty : "");
    }
    if (nextMatchId.empty() || !isPlaying) co_return;
    const bool isOpponentWaiting = isRematch && match.IsRematchLive();
    if (!isOpponentWaiting && !match.IsFastMatch() && !match.IsFastBotsMatch() && !match.IsDuelMatch())
        co_await game::FeatureHooks::ShowInterstitial("view_next_match");
    auto startedMatch = co_await LoadMatch(nextMatchId);
    if (!startedMatch || !isPlaying) co_return;
    Render(std::move(*startedMatch));
    Gameboard->StartGameLoop();
}

} // namespace client
