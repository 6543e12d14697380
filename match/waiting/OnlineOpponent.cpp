#include "match/waiting/OnlineOpponent.h"

#include "ads/planner/InterstitialPlanner.h"
#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "match/board/OtherMatches.h"
#include "match/board/TurnPace.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/Rematches.h"
#include "match/rules/BotDelay.h"
#include "match/rules/DuelJourneyHooks.h"
#include "match/waiting/BotMatchList.h"
#include "match/waiting/MatchTurnWaitingState.h"
#include "match/waiting/QuibbletChatView.h"
#include "platform/core/Log.h"
#include "services/social/chat/ChatManager.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "ui/loading/LoadingCover.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;
using namespace std::chrono_literals;

namespace {

const Log opponentLog("client.QuibbletsGameboard");
constexpr Seconds pollInterval(30), liveDisplayDuration(90);

} // namespace

void OnlineOpponent::Describe(Description& d) {
    d.Bind<&OnlineOpponent::NotYourTurnOverlay, &OnlineOpponent::BotMatchList,
           &OnlineOpponent::DuelJourneyFtueStartOverlay, &OnlineOpponent::OnJourneyClicked>();
}

void OnlineOpponent::OnCreated() {
    Model().changed.Add(*this, &OnlineOpponent::UpdateFromMatch);
    MatchHooks::TurnTaken.Add(*this, [this](const TurnSummary& turn) { lastTurn = turn; });
    for (auto* exitSignal : {&NotYourTurnOverlay->exitChosen, &BotMatchList->exitChosen})
        exitSignal->Add(*this, [this](MatchExit exit) { exitChosen(exit); });
    Part<OtherMatches>().changed.Add(*this, [this] {
        if (NotYourTurnOverlay->node->IsActive())
            NotYourTurnOverlay->UpdateNextMatch(Part<OtherMatches>().HasPendingMatch());
    });
    if (!ServiceLocator::Matches) return;
    const auto onMatchUpdated = [this](const Match& match) {
        if (match.UniqueId != Model().Match().UniqueId) return;
        if (HasMatchAdvanced())
            matchAdvanced.Resolve();
        else if (match.Players.size() > Model().Match().Players.size())
            WrapErrors(ShowJoinedOpponent(match));
        else if (match.IsDuelMatch() && NotYourTurnOverlay->node->IsActive())
            ShowOpponentStatus(match); // updates the status, since the opponent may have come online
    };
    ServiceLocator::Matches->OnMatchUpdated.Add(*this, onMatchUpdated);
    // Called when the presence of players changes, since the opponent may have come online or gone offline.
    const auto recheckMatch = [this, onMatchUpdated] {
        if (const Match* match = ServiceLocator::Matches->Service().Find(Model().Match().UniqueId))
            onMatchUpdated(*match);
    };
    ServiceLocator::Social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile& other) {
        const Match& match = Model().Match();
        if (other.PlayerId == match.OpponentId() && NotYourTurnOverlay->node->IsActive()) ShowOpponentStatus(match);
    });
    ServiceLocator::Social->Chat->OnPresenceSubscriptionChanged.Add(*this, recheckMatch);
    ServiceLocator::Social->Chat->OnPresenceChanged.Add(*this, [recheckMatch](std::int64_t, bool) { recheckMatch(); });
    ServiceLocator::Matches->Bots().OnBotMatchTurnStarted.Add(*this, [this](const Match& match) {
        if (match.UniqueId == Model().Match().UniqueId && !HomeEntries::Get().isTutorialRunning())
            ShowLiveDisplay(true);
    });
}

bool OnlineOpponent::PlaysIn(const Match& match) const { return !match.IsPractice && OnlineMatches(); }

void OnlineOpponent::OnJourneyClicked() {
    Stats::Count(StatsAction::ftue_dj_continue_turn);
    DuelJourneyHooks::isFtueRequested = true;
    exitChosen(MatchExit::Lobby);
}

void OnlineOpponent::UpdateFromMatch() {
    if (Model().Phase() == MatchPhase::Idle || Model().IsMyTurn()) isLiveOverlayVisible = false;
    const bool isWaiting = Model().Phase() == MatchPhase::OpponentTurn && PlaysIn(Model().Match());
    const std::array panels{NotYourTurnOverlay->node, BotMatchList->node, DuelJourneyFtueStartOverlay};
    const bool wasWaiting = std::ranges::any_of(panels, [](const auto& panel) { return panel->IsActive(); });
    if (isWaiting == wasWaiting) return;
    for (const auto& panel : panels) panel->SetActive(false);
    if (isWaiting) PopulateWaitingOverlay();
}

void OnlineOpponent::PopulateWaitingOverlay() {
    lastWaitingMatchPollTime = MainLoop::Get().RealTime();
    waitingSince = GameTime::Now();
    const Match& match = Model().Match();
    const auto turn = std::exchange(lastTurn, std::nullopt);
    hasJustPlayed = turn && turn->Match.UniqueId == match.UniqueId;
    // The bot may have begun its turn before this board was opened.
    if (IsBotTurnMatchActive(match, UnixNow())) ShowLiveDisplay(true);
    const bool isDuel = match.IsDuelMatch(); // no other match is offered in a duel, since leaving a duel loses it
    if (!isDuel && DuelJourneyHooks::ShouldStartFtue()) return DuelJourneyFtueStartOverlay->SetActive(true);
    const bool hasNextMatch = Part<OtherMatches>().HasPendingMatch();
    if (!isDuel && !hasNextMatch && GetExperimentVariant(ExperimentNames::BotMatchList) != 0) {
        BotMatchList->node->SetActive(true);
        BotMatchList->Setup(match);
        return;
    }
    NotYourTurnOverlay->node->SetActive(true);
    NotYourTurnOverlay->Setup(match, Model().State(), hasNextMatch);
    ShowOpponentStatus(match);
    if (hasJustPlayed) WrapErrors(NotYourTurnOverlay->ShowProgress(TurnProgressBars::Of(*turn)));
}

void OnlineOpponent::ShowOpponentStatus(const Match& match) {
    const bool isOnline = match.IsBotMatch || OnlineMatches()->IsMatchPlayerOnline(match, match.OpponentId());
    NotYourTurnOverlay->ShowOpponent(match, isLiveOverlayVisible || (isOnline && HasOpponentJoinedDuel(match)));
}

void OnlineOpponent::ShowLiveDisplay(bool isLive) {
    if (Model().IsMyTurn() || Model().Match().IsDuelMatch()) return;
    liveOverlayStartTime = MainLoop::Get().RealTime();
    // If the waiting panel is still hidden, only stores the new state. The panel shows the state when it opens.
    if (std::exchange(isLiveOverlayVisible, isLive) != isLive && NotYourTurnOverlay->node->IsActive())
        NotYourTurnOverlay->ShowOpponent(Model().Match(), isLive);
}

void OnlineOpponent::OnFrame() {
    if (Model().Phase() != MatchPhase::OpponentTurn || !PlaysIn(Model().Match())) return;
    const Seconds now = MainLoop::Get().RealTime();
    if (isLiveOverlayVisible && now - liveOverlayStartTime > liveDisplayDuration) ShowLiveDisplay(false);
    if (now - lastWaitingMatchPollTime < pollInterval) return;
    lastWaitingMatchPollTime = now;
    opponentLog.Info("Beginning waiting state poll!");
    WrapErrors(OnlineMatches()->Service().RefreshMatches(false));
}

/// Refreshes the matches when the game returns from the background, since it receives no updates there.
void OnlineOpponent::OnPaused(bool paused) {
    if (!paused && PlaysIn(Model().Match())) WrapErrors(OnlineMatches()->Service().RefreshMatches(false));
}

bool OnlineOpponent::HasMatchAdvanced() const {
    const Match& shownMatch = Model().Match();
    const Match* storedMatch = OnlineMatches() ? OnlineMatches()->Service().Find(shownMatch.UniqueId) : nullptr;
    return storedMatch &&
           (storedMatch->IsComplete() || (storedMatch->IsMyTurn() && storedMatch->TurnCount >= shownMatch.TurnCount));
}

Task<void> OnlineOpponent::ShowJoinedOpponent(Match match) {
    co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    if (Model().Phase() != MatchPhase::OpponentTurn || Model().Match().UniqueId != match.UniqueId) co_return;
    auto state = Model().State();
    ReconcileMatchData(match, state);
    Model().SetMatch(match, std::move(state));
    Model().changed();
    ShowOpponentStatus(match);
}

bool OnlineOpponent::IsPlayerBusy() const {
    const auto chat = node->GetBelow<QuibbletChatView>();
    return ServiceLocator::UI->IsDialogOpen() || (chat && chat->IsVisible()) || HomeEntries::Get().isTutorialRunning();
}

Task<bool> OnlineOpponent::AwaitPlayerReady() {
    // The sound tells the player that the turn has begun and its time is running.
    if (Model().Match().IsDuelMatch() && IsPlayerBusy()) PlayClip("TurnStart");
    while (IsPlayerBusy()) co_await Wait(100ms);
    co_return co_await NotYourTurnOverlay->AwaitW2ECompleteIfShowing();
}

std::chrono::milliseconds OnlineOpponent::SimulatedBotDelay(const game::QuibbletGameState& newState) const {
    const Match& match = Model().Match();
    if (!match.IsBotMatch || !hasJustPlayed || GetExperimentVariant(ExperimentNames::BotPlaybackDelay) < 1) return 0ms;
    Time myTurnEnd{}, opponentTurnEnd{};
    for (const game::QuibbletTurn& turn : newState.history())
        (turn.player_id() == match.MyPlayerId ? myTurnEnd : opponentTurnEnd) = game::ToTime(turn.turn_finished_on());
    const auto originalDelay = std::min(opponentTurnEnd, waitingSince) - myTurnEnd;
    return std::clamp(std::chrono::duration_cast<std::chrono::milliseconds>(originalDelay), 0ms, 60'000ms);
}

Task<void> OnlineOpponent::ShowLastProgress() {
    const auto turn = std::exchange(lastTurn, std::nullopt);
    if (!turn || turn->Match.IsDuelMatch() || GetExperimentVariant(ExperimentNames::EndTurnV2) != 1) co_return;
    NotYourTurnOverlay->node->SetActive(true);
    NotYourTurnOverlay->Setup(Model().Match(), Model().State(), false);
    NotYourTurnOverlay->ShowOpponent(Model().Match(), false);
    WrapErrors(NotYourTurnOverlay->ShowProgress(TurnProgressBars::Of(*turn)));
    co_await Part<TurnPace>().Pause(1500);
    NotYourTurnOverlay->node->SetActive(false);
}

Task<void> OnlineOpponent::PrepareDuelTurn() {
    const Match& match = Model().Match();
    if (match.TurnCount > 0) {
        if (auto planned = GetDuelMatchInterstitialPrompt("duel_match", match.TurnCount))
            co_await DisplayPlanned(std::move(*planned));
        co_return;
    }
    const auto* bot = game::FindPlayer(Model().State(), match.OpponentId());
    const int seconds = game::GetBotTurnDelayForDuel(0, bot ? game::CountHeldLetters(*bot) : 0, Random::Shared());
    Model().SetPhase(MatchPhase::OpponentTurn);
    co_await Wait(std::chrono::seconds(seconds));
}

Task<void> OnlineOpponent::TakeTurn() {
    bool skipsPlayButton =
        GetExperimentVariant(ExperimentNames::FtueDailyGoals) != 1 || !NotYourTurnOverlay->node->IsActive();
    for (std::chrono::seconds retryDelay = 5s;; retryDelay = std::min(2 * retryDelay, 80s)) {
        matchAdvanced = {};
        if (!HasMatchAdvanced()) co_await matchAdvanced;
        if (!std::exchange(skipsPlayButton, true)) co_await NotYourTurnOverlay->ShowPlayButton();
        const bool hasWatched = co_await AwaitPlayerReady();
        const Match* storedMatch =
            OnlineMatches() ? OnlineMatches()->Service().Find(Model().Match().UniqueId) : nullptr;
        if (!storedMatch) continue;
        try {
            if (co_await BeginLiveReload(*storedMatch, hasWatched)) co_return;
        } catch (const std::exception& error) {
            opponentLog.Error("Failed to show the opponent's turn in {}: {}", Model().Match().UniqueId, error.what());
        }
        co_await Wait(retryDelay); // tries again, since the next response may contain the complete board
    }
}

Task<bool> OnlineOpponent::BeginLiveReload(Match match, bool hasWatched) {
    const bool isNewOpponent = Model().Match().Players.size() < 2 && match.Players.size() > 1;
    std::optional<LoadingCover> cover;
    if (!OnlineMatches()->Boards().GetCachedGameState(match)) cover.emplace("refreshing_match");
    if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
    cover.reset();
    if (!state) {
        opponentLog.Error("The opponent's turn in {} has no board", match.UniqueId);
        co_return false;
    }
    co_await Wait(SimulatedBotDelay(*state));
    const bool isQuick = match.IsFastMatch() || match.IsFastBotsMatch() || match.IsDuelMatch();
    // Shows no ad between the last turn of a match and the result.
    if (!isNewOpponent && !hasWatched && !isQuick && !match.IsComplete())
        co_await game::FeatureHooks::ShowInterstitial("live_reload");
    Model().SetMatch(std::move(match), std::move(*state));
    Model().BeginFreshTurn(false);
    co_return true;
}

} // namespace client
