#include "match/lobby/HighStakesView.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/NewMatches.h"
#include "match/lobby/StakesTables.h"
#include "match/lobby/TablesTutorial.h"
#include "ui/BaseScene.h"

namespace client {

void HighStakesView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&HighStakesView::Options, &HighStakesView::Difficulty, &HighStakesView::Gems,
           &HighStakesView::ExpiryReminder, &HighStakesView::BoardSizeDisclaimer, &HighStakesView::leaderboardsButton,
           &HighStakesView::EventView, &HighStakesView::OnTutorialClicked, &HighStakesView::OnLeaderboardsClicked>();
}

void HighStakesView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    if (!std::exchange(isInitialized, true)) Options->Init();
    BoardSizeDisclaimer->SetActive(GameState::CurrentGameDifficulty() == PuzzleDifficulty_Medium);
    Difficulty->Init(ChooseTableSize(), [this](const std::string& size) {
        GameState::SetCurrentChallengesDifficulty(size);
        Options->Refresh();
    });
    Gems->Init(game::KnownETs::ResourceGems);
    Options->Populate(ListTables([this](int buyIn, bool choosesOpponent) { Play(buyIn, choosesOpponent); }));
    ExpiryReminder->SetText(DescribeTurnTimeLimit());
    leaderboardsButton->SetActive(HasLeaderboards());
    EventView->Render();
}

void HighStakesView::OnShown(bool back) {
    ScreenView::OnShown(back);
    if (!HighStakesTutorialView::HasBeenViewed()) OnTutorialClicked();
}

void HighStakesView::OnTutorialClicked() { WrapErrors(HighStakesTutorialView::Display()); }

void HighStakesView::Play(int buyIn, bool choosesOpponent) {
    if (!Scene().InputEnabled()) return;
    if (!choosesOpponent) {
        WrapErrors(BeginTableStakesMatch(Scene(), buyIn));
        return;
    }
    const auto params = std::make_shared<FindPlayerParams>();
    params->Stakes = buyIn;
    ShowScreen(FindPlayerView::ScreenId, params);
}

} // namespace client
