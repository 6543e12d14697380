#include "match/lobby/CreateMatchView.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/HighStakesView.h"
#include "match/practice/PracticeStarter.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/BaseScene.h"

namespace client {

using platform::Errand;

Errand<void> BeginAndOpen(BaseScene& scene, NewMatch wanted) {
    std::string id;
    {
        const InputLock lock(scene);
        id = co_await BeginNewMatch(std::move(wanted));
    }
    if (!id.empty()) ServiceLocator::Matches->OnMatchWanted(id);
}

void CreateMatchView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&CreateMatchView::Difficulty, &CreateMatchView::FastMatchesOption, &CreateMatchView::DuelMatchesOption,
           &CreateMatchView::HighStakesOption>();
    d.Bind<&CreateMatchView::OnRandomMatchPressed, &CreateMatchView::OnFastMatchPressed,
           &CreateMatchView::OnDuelMatchPressed, &CreateMatchView::OnPlayWithFriendsClicked,
           &CreateMatchView::OnHighStakesClicked, &CreateMatchView::OnPracticeClicked>();
}

void CreateMatchView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    using namespace game::KnownETs;
    const bool hasDuels = Feature::IsUnlocked(DuelMatches);
    DuelMatchesOption->SetActive(hasDuels);
    FastMatchesOption->SetActive(!hasDuels && Feature::IsUnlocked(FastMatches));
    HighStakesOption->SetActive(Feature::IsUnlocked(FeatureHighStakes));
    Difficulty->Init(GameState::CurrentGameDifficulty(),
                     [](const std::string& chosen) { GameState::SetCurrentGameDifficulty(chosen); });
}

void CreateMatchView::OnRandomMatchPressed() {
    if (!Scene().InputEnabled()) return;
    const std::string difficulty = GameState::CurrentGameDifficulty();
    WrapErrors(
        Enqueue(game::CreateIncrementCounterCommand(GameState::Player->record, difficulty + "MatchesStartedByPlayer")));
    WrapErrors(BeginAndOpen(Scene(), {.Source = "random", .Wish = {.difficulty = difficulty}}));
}

void CreateMatchView::OnFastMatchPressed() {
    const bool isForBots = GetExperimentVariant(*GameState::Player, "lightning_match_bots", 0) == 1;
    if (Scene().InputEnabled())
        WrapErrors(BeginAndOpen(Scene(), {.Source = "random", .Wish = {.format = isForBots ? "FastBots" : "Fast"}}));
}

void CreateMatchView::OnDuelMatchPressed() {
    if (Scene().InputEnabled()) WrapErrors(BeginAndOpen(Scene(), {.Source = "random", .Wish = {.format = "Duel"}}));
}

void CreateMatchView::OnPlayWithFriendsClicked() { ShowScreen(FindPlayerView::ScreenId); }
void CreateMatchView::OnHighStakesClicked() { ShowScreen(HighStakesView::ScreenId); }

void CreateMatchView::OnPracticeClicked() {
    if (!Scene().InputEnabled()) return;
    WrapErrors([](CreateMatchView& self) -> Errand<void> {
        const InputLock lock(self.Scene());
        const auto match = co_await PracticeStarter::Begin(GameState::CurrentGameDifficulty(), "new_practice");
        if (match) ServiceLocator::Matches->OnMatchWanted(match->UniqueId);
    }(*this));
}

} // namespace client
