#include "match/guides/BoardHelp.h"

#include "app/ExperimentNames.h"
#include "app/ServiceLocator.h"
#include "match/board/BoardButtons.h"
#include "match/board/BoardLayout.h"
#include "match/board/MatchTimer.h"
#include "match/board/QuibbletsGameTile.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/WackyMode.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/widgets/Button.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerCard.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"

namespace client {

void BoardHelp::Describe(platform::Description& d) {
    d.Bind<&BoardHelp::RulesButton, &BoardHelp::SmallRulesButton, &BoardHelp::SkipTutorialButton,
           &BoardHelp::OnTutorialClick, &BoardHelp::OnSkipTutorialClicked, &BoardHelp::OnMyStatsClicked,
           &BoardHelp::OnOpponentStatsClicked>();
}

void BoardHelp::UpdateFromMatch() {
    // In online matches, the chat button may need the place of the large rules button, so they show the small one.
    const bool isPractice = Model().Match().IsPractice;
    RulesButton->SetActive(isPractice && !Model().Match().IsMiniMatch());
    SmallRulesButton->SetActive(!isPractice);
    const int newcomerMatches = Model().FTUEMatchCount();
    const bool canSkip =
        (newcomerMatches == 1 || newcomerMatches == 2) && GetExperimentVariant(ExperimentNames::FtueSkip) == 1;
    SkipTutorialButton->SetActive(canSkip);
    auto* corner = WackyMode::GetMatchConfig(Model().Match()) ? Part<BoardLayout>().TileAt({-1, -1}) : nullptr;
    if (!corner || corner == rulesTile) return;
    // In special match modes, the cell in the corner shows the icon of the mode. A tap on it opens the rules.
    rulesTile = *corner;
    corner->node->Find("OriginState")->Add<platform::Button>().tapped.Add(*this, &BoardHelp::OnTutorialClick);
}

void BoardHelp::OnTutorialClick() {
    if (Part<BoardButtons>().AcceptsTouches()) WrapErrors(BeginShowTutorial());
}

platform::Task<void> BoardHelp::BeginShowTutorial() {
    const ReentrancyGuard guard(isDialogOpen);
    if (!guard) co_return;
    const auto hold = Part<MatchTimer>().PauseClock();
    const Match match = Model().Match();
    if (match.IsWackyMode() && WackyMode::ShowRules)
        co_await WackyMode::ShowRules(match.FormatName);
    else
        co_await game::FeatureHooks::ShowRules();
}

void BoardHelp::OnMyStatsClicked() { WrapErrors(ShowPlayerCard({})); }

void BoardHelp::OnOpponentStatsClicked() {
    if (const auto* opponent = FindOpponentProfile(Model().Match())) WrapErrors(ShowPlayerCard(*opponent));
}

platform::Task<void> BoardHelp::ShowPlayerCard(PlayerProfile profile) {
    const ReentrancyGuard guard(isDialogOpen);
    const bool isTurnCardShown = Model().Phase() == MatchPhase::StartingTurn && !Model().Turn().HasSeenTurnIntro;
    if (!guard || isTurnCardShown || !Part<BoardButtons>().AcceptsTouches()) co_return;
    const auto hold = Part<MatchTimer>().PauseClock();
    if (profile.PlayerId <= 0 && ServiceLocator::Social) profile = ServiceLocator::Social->Me();
    co_await PlayerCard::Display(std::move(profile));
}

void BoardHelp::OnSkipTutorialClicked() { WrapErrors(game::FeatureHooks::SkipTutorial(true)); }

} // namespace client
