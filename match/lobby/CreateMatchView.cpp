#include "match/lobby/CreateMatchView.h"

#include "app/GameState.h"
#include "app/ViewEventBus.h"
#include "content/KnownETs.h"
#include "match/lobby/FindPlayerView.h"
#include "match/lobby/HighStakesView.h"
#include "match/lobby/NewMatches.h"
#include "match/stakes/StarsEvent.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "ui/BaseScene.h"
#include "ui/Loc.h"

namespace client {

void CreateMatchView::Describe(platform::Description& d) {
    ScreenView::Describe(d);
    d.Bind<&CreateMatchView::Difficulty, &CreateMatchView::FastMatchesOption, &CreateMatchView::DuelMatchesOption,
           &CreateMatchView::HighStakesOption, &CreateMatchView::stakesInfo>();
    d.Bind<&CreateMatchView::OnRandomMatchPressed, &CreateMatchView::OnFastMatchPressed,
           &CreateMatchView::OnDuelMatchPressed, &CreateMatchView::OnPlayWithFriendsClicked,
           &CreateMatchView::OnHighStakesClicked, &CreateMatchView::OnPracticeClicked,
           &CreateMatchView::OnFastTutorialClicked, &CreateMatchView::OnDuelTutorialClicked>();
}

void CreateMatchView::OnShown(bool back) {
    ScreenView::OnShown(back);
    RaiseViewEventLater(game::CreateMatchViewAnimationComplete());
    if (!back) WrapErrors(game::FeatureHooks::RunTutorial(game::UxScriptContext::CreateMatchContext));
}

void CreateMatchView::OnShowing(bool back) {
    ScreenView::OnShowing(back);
    using namespace game::KnownETs;
    const bool hasDuels = Feature::IsUnlocked(DuelMatches);
    DuelMatchesOption->SetActive(hasDuels);
    FastMatchesOption->SetActive(!hasDuels && Feature::IsUnlocked(FastMatches));
    HighStakesOption->SetActive(Feature::IsUnlocked(FeatureHighStakes));
    stakesInfo->SetText(Loc::alize(game::General, FindStarsEvent() ? "stakes_event_counts" : "new_match_stakes_info"));
    Difficulty->Init(GameState::CurrentGameDifficulty(),
                     [](const std::string& chosen) { GameState::SetCurrentGameDifficulty(chosen); });
}

template <platform::DetachedTask<void> (*Begin)(BaseScene&)> void CreateMatchView::BeginIfInputEnabled() {
    if (Scene().InputEnabled()) WrapErrors(Begin(Scene()));
}
void CreateMatchView::OnRandomMatchPressed() { BeginIfInputEnabled<&BeginRandomMatch>(); }
void CreateMatchView::OnFastMatchPressed() { BeginIfInputEnabled<&BeginFastMatch>(); }
void CreateMatchView::OnDuelMatchPressed() { BeginIfInputEnabled<&BeginDuelMatch>(); }
void CreateMatchView::OnPracticeClicked() { BeginIfInputEnabled<&BeginPracticeMatch>(); }

platform::Task<void> CreateMatchView::ExplainAndOfferMode(bool isDuel) {
    if (!co_await ExplainMode(isDuel, false)) co_return;
    if (isDuel)
        OnDuelMatchPressed();
    else
        OnFastMatchPressed();
}

void CreateMatchView::OnPlayWithFriendsClicked() { ShowScreen(FindPlayerView::ScreenId); }
void CreateMatchView::OnHighStakesClicked() { ShowScreen(HighStakesView::ScreenId); }

} // namespace client
