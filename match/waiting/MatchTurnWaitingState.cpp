#include "match/waiting/MatchTurnWaitingState.h"

#include "ads/native/NativeAdView.h"
#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "match/lifecycle/OpponentName.h"
#include "match/waiting/EndTurnVideo.h"
#include "modes/solo/SoloModeManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "ui/Loc.h"

namespace client {

namespace {

const game::QuibbletTurn* FindLastTurn(const game::QuibbletGameState& state, std::int64_t player) {
    for (int i = state.history_size() - 1; i >= 0; --i)
        if (state.history(i).player_id() == player) return &state.history(i);
    return nullptr;
}

} // namespace

void MatchTurnWaitingState::Describe(platform::Description& d) {
    d.Bind<&MatchTurnWaitingState::WaitingForPlayerProfile, &MatchTurnWaitingState::AwaitingPlayerTextLabel,
           &MatchTurnWaitingState::TurnPointsLabel, &MatchTurnWaitingState::CorrectLettersLabel,
           &MatchTurnWaitingState::LiveMark, &MatchTurnWaitingState::TurnSummary,
           &MatchTurnWaitingState::NextMatchButton, &MatchTurnWaitingState::NewMatchButton,
           &MatchTurnWaitingState::LobbyButton, &MatchTurnWaitingState::SoloButton, &MatchTurnWaitingState::Video,
           &MatchTurnWaitingState::Progress, &MatchTurnWaitingState::NativeAd, &MatchTurnWaitingState::AdRectangle>();
    d.Bind<&MatchTurnWaitingState::OnNextMatchClicked, &MatchTurnWaitingState::OnNewMatchClicked,
           &MatchTurnWaitingState::OnLobbyClicked, &MatchTurnWaitingState::OnNextMatchSoloClicked>();
}

void MatchTurnWaitingState::Setup(const Match& match, const game::QuibbletGameState& state, bool hasNextMatch) {
    EndTasks(std::array<Object*, 1>{this});
    for (const auto& bar : Progress) bar->node->SetActive(false);
    const game::QuibbletTurn* turn = FindLastTurn(state, match.MyPlayerId);
    TurnSummary->SetActive(turn);
    if (turn) {
        TurnPointsLabel->SetText(FormatNumber(turn->total_score()));
        CorrectLettersLabel->SetText(FormatNumber(turn->letters_placed_size()));
    }
    Video->ApplyEOTRVLimits();
    const bool hasPuzzle = ServiceLocator::SoloModeManager && ServiceLocator::SoloModeManager->IsFreeDayPlayable();
    NextMatchButton->SetActive(hasNextMatch);
    NewMatchButton->SetActive(!hasNextMatch && Feature::IsUnlocked(game::KnownETs::NewMatchBtnFeature));
    SoloButton->SetActive(hasPuzzle);
    LobbyButton->SetActive(!NextMatchButton->IsActive() + !NewMatchButton->IsActive() + !hasPuzzle > 1);
    PlaceAd();
}

/// One of the two at most, for players of an experiment.
void MatchTurnWaitingState::PlaceAd() {
    const bool hasNativeAd = NativeAd->ShowOrRefresh();
    NativeAd->node->SetActive(hasNativeAd);
    AdRectangle->SetActive(!hasNativeAd && GetExperimentVariant("end_of_turn_mrec") > 0);
}

void MatchTurnWaitingState::ShowOpponent(const Match& match, bool isLive) {
    const char* text = match.Players.size() < 2 ? "waiting_for_finding"
                       : isLive                 ? "waiting_for_text_live"
                                                : "waiting_for_text";
    AwaitingPlayerTextLabel->SetText(Loc::alize(text, {{"screenName", GetOpponentName(match)}}));
    LiveMark->SetActive(isLive);
    const PlayerProfile* profile = FindOpponentProfile(match);
    WrapErrors(WaitingForPlayerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
}

platform::Task<void> MatchTurnWaitingState::ShowProgress(std::vector<TurnProgress> moved) {
    for (size_t i = 0; i < moved.size(); ++i) {
        TurnProgressBar& bar = *Progress[i % Progress.size()];
        if (i >= Progress.size()) co_await platform::Wait(std::chrono::seconds(1)); // so that one can read it
        co_await bar.Play(moved[i]);
    }
}

platform::Task<bool> MatchTurnWaitingState::AwaitW2ECompleteIfShowing() { return Video->AwaitCompleteIfShowing(); }

void MatchTurnWaitingState::OnNextMatchSoloClicked() {
    Stats::Count(StatsAction::tap_shortcut, {{StatsProp::type, "solo_challenge"}, {StatsProp::trigger, "end_turn"}});
    HomeEntries::Get().Go(game::KnownETs::FeatureSoloMode, "end_turn");
}

} // namespace client
