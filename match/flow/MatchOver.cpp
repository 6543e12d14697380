#include "match/flow/MatchOver.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "content/KnownETs.h"
#include "economy/wheel/GameFinishedPrizeWheelDialog.h"
#include "match/board/OtherMatches.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/game_over/WackyModeMatchOverDialog.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "match/lifecycle/Rematches.h"
#include "match/rules/MatchHooks.h"
#include "match/streaks/MatchStreak.h"
#include "match/turn/TurnRecords.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"
#include "ui/places/AdPacing.h"
#include "ui/places/Pace.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

/// Returns how many matches a newcomer plays in a row before returning to the home screen.
int NewcomerMatchesInARow() { return GetExperimentVariant(ExperimentNames::FewerCuratedFTUEBoards) < 1 ? 3 : 2; }

bool IsWheelDue(const Match& match) {
    const bool hasWheel = match.IsClassicMatch() || (match.IsPractice && !BelongsToMode(match));
    return hasWheel && MayOpenPrompt(PromptKind::Offer) && GameFinishedPrizeWheelDialog::ShouldShow();
}

} // namespace

void MatchOver::Describe(platform::Description& d) { d.Bind<&MatchOver::overlay, &MatchOver::GameOverBottom>(); }

void MatchOver::OnCreated() {
    overlay->exitChosen.Add(*this, [this](MatchExit exit) { Leave(exit); });
    GameOverBottom->resultRequested.Add(*this, &MatchOver::OnGameOverStatsButtonClicked);
    GameOverBottom->exitChosen.Add(*this, [this](MatchExit exit) { Leave(exit); });
    Model().changed.Add(*this, [this] {
        if (Model().Phase() != MatchPhase::Over) GameOverBottom->SaveRankBeforeMatch(Model().Match());
    });
    overlay->closed.Add(*this, [this] { WrapErrors(HandleClose({})); });
    Part<OtherMatches>().changed.Add(*this, [this] {
        if (!result) return;
        GameOverBottom->UpdateNextMatch(HasPendingMatch());
        if (NewcomerMatchCount() < 1) overlay->UpdateNextMatch(result->Match, HasOtherMatch());
    });
    if (ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchUpdated.Add(*this, [this](const Match&) { UpdateRematchRequest(); });
}

bool MatchOver::MustGoHome() const {
    return result->Match.IsPractice && result->Match.LocalType == game::LocalMatchType::ThemedDaily;
}
bool MatchOver::HasPendingMatch() const { return !MustGoHome() && Part<OtherMatches>().HasPendingMatch(); }
bool MatchOver::HasOtherMatch() const { return !MustGoHome() && !Part<OtherMatches>().NextMatchId().empty(); }

void MatchOver::UpdateRematchRequest() {
    if (!result || Model().Phase() != MatchPhase::Over) return;
    const std::string rematchRequest = FindRematchByOpponent(result->Match)
                                           ? Loc::alize("rematch_wanted", {{"screenName", result->OpponentName}})
                                           : std::string();
    overlay->ShowRematchRequest(rematchRequest);
    GameOverBottom->SetEndText(rematchRequest.empty() ? DescribeResult(result->Match) : rematchRequest);
}

int MatchOver::NewcomerMatchCount() const {
    const Match& match = Model().Match();
    return match.IsWithPerson() ? -1 : Model().FTUEMatchCount();
}

void MatchOver::Hide() {
    result.reset();
    overlay->node->SetActive(false);
    GameOverBottom->node->SetActive(false);
}

bool MatchOver::CloseOverlay() {
    const bool wasOpen = overlay->IsOpen();
    overlay->Close();
    return wasOpen;
}

Task<void> MatchOver::ShowMatchOverState() {
    auto& model = Model();
    model.Turn().HasSeenTurnIntro = true;
    model.SetPhase(MatchPhase::Over);
    result = ResultOf(model.Match(), model.State());
    if (!result) co_return;
    result->OpponentName = model.OpponentName();
    if (!result->Match.IsWackyMode())
        GameOverBottom->Render(result->Match, HasPendingMatch());
    else
        result->Coins = 0;
    if (result->IsFirstView) result = co_await RecordMatchComplete(*result);
    if (result->IsFirstView) {
        Stats::Count(StatsAction::game_finished, Part<TurnRecords>().GetMatchProperties());
        PlayClip(result->Outcome == MatchEnding::Won ? "MatchOver" : "MatchOverLost");
    }
    model.SaveLocalTurnState();
    if (result->Match.IsWackyMode()) co_return co_await ShowWackyMatchOverState();
    OnGameOverStatsButtonClicked();
    MatchHooks::ResultShown(*result);
}

Task<void> MatchOver::ShowWackyMatchOverState() {
    if (result->IsFirstView) {
        auto closed = WackyModeMatchOverDialog::Display(*result);
        MatchHooks::ResultShown(*result);
        co_await std::move(closed);
        if (!result) co_return; // the player has left the match while the dialog was open
    }
    GameOverBottom->Render(result->Match, HasPendingMatch());
    Part<QuibbletsScoreDisplay>().DisplayWackyMatchOver(result->Outcome);
    co_await HandleClose({});
}

void MatchOver::OnGameOverStatsButtonClicked() {
    if (!result) return;
    overlay->Display(*result, HasOtherMatch());
    if (const int count = NewcomerMatchCount(); count >= 1) overlay->ShowToNewcomer(count < NewcomerMatchesInARow());
    UpdateRematchRequest();
}

Task<void> MatchOver::HandleClose(std::optional<MatchExit> exit) {
    if (exit == MatchExit::Lobby && co_await AskToStayInTutorial()) co_return;
    overlay->node->SetActive(false);
    co_await ShowOffersAfterResult((exit == MatchExit::Rematch && Model().Match().IsRematchLive()) ||
                                   FindRematchByOpponent(Model().Match()));
    if (!exit) co_return;
    // After a newcomer's first matches, the button for another match leads to the home screen instead.
    if (exit == MatchExit::Rematch && NewcomerMatchCount() >= NewcomerMatchesInARow()) exit = MatchExit::Lobby;
    exitChosen(*exit);
}

Task<void> MatchOver::ShowOffersAfterResult(bool isOpponentWaiting) {
    if (!result || !std::exchange(result->IsFirstView, false)) co_return;
    const Match match = result->Match;
    const bool isStreakLost = result->Outcome == MatchEnding::Lost && !match.IsPractice && !match.WasCancelled();
    if (result->Outcome == MatchEnding::Won && !isOpponentWaiting) co_await AskForRating();
    if (isStreakLost && GetExperimentVariant(ExperimentNames::KeepStreak) != 0 && CanKeepStreak(match.Difficulty) &&
        (MayOpenPrompt(PromptKind::Help) ||
         IsStreakLong(match.Difficulty))) { // the offer to keep a long streak ignores the limit on prompts
        RecordPrompt(PromptKind::Help, co_await OfferToKeepStreak(match.Difficulty, false));
        co_return RecordPrompt(PromptKind::Due);
    }
    if (!isOpponentWaiting && IsWheelDue(match))
        RecordPrompt(PromptKind::Offer, co_await GameFinishedPrizeWheelDialog::DisplayGameFinished());
}

Task<bool> MatchOver::AskToStayInTutorial() const {
    const int count = NewcomerMatchCount();
    if (count < 0 || count > 2 || GetExperimentVariant(ExperimentNames::FtueSkip) != 1) co_return false;
    co_return !co_await game::FeatureHooks::SkipTutorial(true);
}

DetachedTask<void> MatchOver::AskForRating() {
    const auto& player = GameState::Player->record;
    const bool isEarly = GetExperimentVariant(ExperimentNames::StarsRating) == 1;
    if (game::CheckFlag(player, "game_over_rate_app") || (player.recent_matches_completed_size() < 2 && !isEarly))
        co_return;
    if (!ShouldShow(KnownETs::FeatureRateApp) || !MayOpenPrompt(PromptKind::Question)) co_return;
    RecordPrompt(PromptKind::Question);
    co_await Enqueue(game::CreateSetFlagCommand("game_over_rate_app", 1));
    co_await game::FeatureHooks::AskForRating(false);
}

} // namespace client
