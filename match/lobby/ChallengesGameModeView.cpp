#include "match/lobby/ChallengesGameModeView.h"

#include "content/KnownETs.h"
#include "match/lobby/DifficultyWidget.h"
#include "match/lobby/NewMatches.h"
#include "match/lobby/StakesTables.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"

namespace client {

void ChallengesGameModeView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&ChallengesGameModeView::headerText, &ChallengesGameModeView::turnTimeLimitText,
           &ChallengesGameModeView::headerIcon, &ChallengesGameModeView::Gems, &ChallengesGameModeView::Options,
           &ChallengesGameModeView::leaderboardsButton, &ChallengesGameModeView::EventView,
           &ChallengesGameModeView::OnLeaderboardButtonClicked>();
}

void ChallengesGameModeView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    if (!std::exchange(isInitialized, true)) Options->Init();
    const std::string difficulty = ChooseTableSize();
    headerText->SetText(Loc::alize("creatematch_challenge_header", {{"difficulty", Loc::Difficulty(difficulty)}}));
    SetDifficultyIcon(*headerIcon, difficulty);
    turnTimeLimitText->SetText(DescribeTurnTimeLimit());
    Gems->Init(game::KnownETs::ResourceGems);
    const auto play = [this](int buyIn, bool) {
        if (Scene().InputEnabled()) WrapErrors(BeginTableStakesMatch(Scene(), buyIn));
    };
    Options->Populate(ListTables(play, false));
    leaderboardsButton->SetActive(HasLeaderboards());
    EventView->Render();
}

} // namespace client
