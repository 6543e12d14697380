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
constexpr Seconds pollPeriod(30), liveTime(90);

} // namespace

void OnlineOpponent::Describe(Description& d) {
    d.Bind<&OnlineOpponent::NotYourTurnOverlay, &OnlineOpponent::BotMatchList,
           &OnlineOpponent::DuelJourneyFtueStartOverlay, &OnlineOpponent::OnJourneyClicked>();
}

void OnlineOpponent::OnCreated() {
    Played().changed.Add(*this, &OnlineOpponent::Follow);
    MatchNews::TurnTaken.Add(*this, [this](const TurnNews& turn) { lastTurn = turn; });
    for (auto* panel : {&NotYourTurnOverlay->chosen, &BotMatchList->chosen})
        panel->Add(*this, [this](MatchExit exit) { chosen(exit); });
    Part<OtherMatches>().changed.Add(*this, [this] {
        if (NotYourTurnOverlay->node->IsActive())
            NotYourTurnOverlay->FollowNextMatch(Part<OtherMatches>().HasWaiting());
    });
    if (!ServiceLocator::Matches) return;
    const auto tell = [this](const Match& match) {
        if (match.UniqueId != Played().Match().UniqueId) return;
        if (HasNews())
            news.Resolve();
        else if (match.Players.size() > Played().Match().Players.size())
            WrapErrors(Welcome(match));
        else if (match.IsDuelMatch() && NotYourTurnOverlay->node->IsActive())
            ShowWho(match); // the opponent may have come online
    };
    ServiceLocator::Matches->OnMatchUpdated.Add(*this, tell);
    const auto look = [this, tell] { // the opponent may have gone offline
        if (const Match* match = ServiceLocator::Matches->Service().Find(Played().Match().UniqueId)) tell(*match);
    };
    ServiceLocator::Social->OnOtherProfileUpdated.Add(*this, [this](const PlayerProfile& other) {
        const Match& match = Played().Match();
        if (other.PlayerId == match.OpponentId() && NotYourTurnOverlay->node->IsActive()) ShowWho(match);
    });
    ServiceLocator::Social->Chat->OnPresenceSubscriptionChanged.Add(*this, look);
    ServiceLocator::Social->Chat->OnPresenceChanged.Add(*this, [look](std::int64_t, bool) { look(); });
    ServiceLocator::Matches->Bots().OnBotMatchTurnStarted.Add(*this, [this](const Match& match) {
        if (match.UniqueId == Played().Match().UniqueId && !HomeEntries::Get().isLessonRunning()) ShowLiveDisplay(true);
    });
}

bool OnlineOpponent::PlaysIn(const Match& match) const { return !match.IsPractice && OnlineMatches(); }

void OnlineOpponent::OnJourneyClicked() {
    Stats::Count(StatsAction::ftue_dj_continue_turn);
    DuelJourneyHooks::isFtueWanted = true;
    chosen(MatchExit::Lobby);
}

void OnlineOpponent::Follow() {
    if (Played().Phase() == MatchPhase::Opened || Played().IsMyTurn()) isLiveOverlayVisible = false;
    const bool isWaiting = Played().Phase() == MatchPhase::Answering && PlaysIn(Played().Match());
    const std::array panels{NotYourTurnOverlay->node, BotMatchList->node, DuelJourneyFtueStartOverlay};
    const bool wasWaiting = std::ranges::any_of(panels, [](const auto& panel) { return panel->IsActive(); });
    if (isWaiting == wasWaiting) return;
    for (const auto& panel : panels) panel->SetActive(false);
    if (isWaiting) PopulateWaitingOverlay();
}

void OnlineOpponent::PopulateWaitingOverlay() {
    lastWaitingMatchPollTime = MainLoop::Get().RealTime();
    waitingSince = GameTime::Now();
    const Match& match = Played().Match();
    const auto turn = std::exchange(lastTurn, std::nullopt);
    hasJustPlayed = turn && turn->Match.UniqueId == match.UniqueId;
    if (IsBotTurnMatchActive(match, UnixNow())) ShowLiveDisplay(true); // the signal may have come earlier
    const bool isDuel = match.IsDuelMatch();                           // leaving a duel would lose it
    if (!isDuel && DuelJourneyHooks::ShouldStartFtue()) return DuelJourneyFtueStartOverlay->SetActive(true);
    const bool hasNextMatch = Part<OtherMatches>().HasWaiting();
    if (!isDuel && !hasNextMatch && GetExperimentVariant(ExperimentNames::BotMatchList) != 0) {
        BotMatchList->node->SetActive(true);
        BotMatchList->Setup(match);
        return;
    }
    NotYourTurnOverlay->node->SetActive(true);
    NotYourTurnOverlay->Setup(match, Played().State(), hasNextMatch);
    ShowWho(match);
    if (hasJustPlayed) WrapErrors(NotYourTurnOverlay->ShowProgress(TurnProgressBars::Of(*turn)));
}

void OnlineOpponent::ShowWho(const Match& match) {
    const bool isHere = match.IsBotMatch || OnlineMatches()->IsMatchPlayerOnline(match, match.OpponentId());
    NotYourTurnOverlay->ShowOpponent(match, isLiveOverlayVisible || (isHere && IsOpponentThere(match)));
}

void OnlineOpponent::ShowLiveDisplay(bool isLive) {
    if (Played().IsMyTurn() || Played().Match().IsDuelMatch()) return;
    liveOverlayStartTime = MainLoop::Get().RealTime();
    // The opponent may begin while the player's own turn is still being shown.
    if (std::exchange(isLiveOverlayVisible, isLive) != isLive && NotYourTurnOverlay->node->IsActive())
        NotYourTurnOverlay->ShowOpponent(Played().Match(), isLive);
}

void OnlineOpponent::OnFrame() {
    if (Played().Phase() != MatchPhase::Answering || !PlaysIn(Played().Match())) return;
    const Seconds now = MainLoop::Get().RealTime();
    if (isLiveOverlayVisible && now - liveOverlayStartTime > liveTime) ShowLiveDisplay(false);
    if (now - lastWaitingMatchPollTime < pollPeriod) return;
    lastWaitingMatchPollTime = now;
    opponentLog.Info("Beginning waiting state poll!");
    WrapErrors(OnlineMatches()->Service().RefreshMatches(false));
}

/// No signals arrive while the game is in the background.
void OnlineOpponent::OnPaused(bool paused) {
    if (!paused && PlaysIn(Played().Match())) WrapErrors(OnlineMatches()->Service().RefreshMatches(false));
}

bool OnlineOpponent::HasNews() const {
    const Match& shown = Played().Match();
    const Match* now = OnlineMatches() ? OnlineMatches()->Service().Find(shown.UniqueId) : nullptr;
    return now && (now->IsComplete() || (now->IsMyTurn() && now->TurnCount >= shown.TurnCount));
}

Task<void> OnlineOpponent::Welcome(Match match) {
    co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    if (Played().Phase() != MatchPhase::Answering || Played().Match().UniqueId != match.UniqueId) co_return;
    auto state = Played().State();
    ReconcileMatchData(match, state);
    Played().SetMatch(match, std::move(state));
    Played().changed();
    ShowWho(match);
}

bool OnlineOpponent::IsPlayerBusy() const {
    const auto chat = node->GetBelow<QuibbletChatView>();
    return ServiceLocator::UI->IsDialogOpen() || (chat && chat->IsVisible()) || HomeEntries::Get().isLessonRunning();
}

Task<bool> OnlineOpponent::AwaitPlayer() {
    if (Played().Match().IsDuelMatch() && IsPlayerBusy()) PlayClip("TurnStart"); // the player's time is running
    while (IsPlayerBusy()) co_await Wait(100ms);
    co_return co_await NotYourTurnOverlay->AwaitW2ECompleteIfShowing();
}

std::chrono::milliseconds OnlineOpponent::DelayOf(const game::QuibbletGameState& answer) const {
    const Match& match = Played().Match();
    if (!match.IsBotMatch || !hasJustPlayed || GetExperimentVariant(ExperimentNames::BotPlaybackDelay) < 1) return 0ms;
    Time mine{}, theirs{};
    for (const game::QuibbletTurn& turn : answer.history())
        (turn.player_id() == match.MyPlayerId ? mine : theirs) = game::ToTime(turn.turn_finished_on());
    const auto wait = std::min(theirs, waitingSince) - mine;
    return std::clamp(std::chrono::duration_cast<std::chrono::milliseconds>(wait), 0ms, 60'000ms);
}

Task<void> OnlineOpponent::ShowLastProgress() {
    const auto turn = std::exchange(lastTurn, std::nullopt);
    if (!turn || turn->Match.IsDuelMatch() || GetExperimentVariant(ExperimentNames::EndTurnV2) != 1) co_return;
    NotYourTurnOverlay->node->SetActive(true);
    NotYourTurnOverlay->Setup(Played().Match(), Played().State(), false);
    NotYourTurnOverlay->ShowOpponent(Played().Match(), false);
    WrapErrors(NotYourTurnOverlay->ShowProgress(TurnProgressBars::Of(*turn)));
    co_await Part<TurnPace>().Pause(1500);
    NotYourTurnOverlay->node->SetActive(false);
}

Task<void> OnlineOpponent::PlayDuelTurn() {
    const Match& match = Played().Match();
    if (match.TurnCount > 0) {
        if (auto planned = GetDuelMatchInterstitialPrompt("duel_match", match.TurnCount))
            co_await DisplayPlanned(std::move(*planned));
        co_return;
    }
    const auto* bot = game::FindPlayer(Played().State(), match.OpponentId());
    const int seconds = game::GetBotTurnDelayForDuel(0, bot ? game::HeldLetters(*bot) : 0, Random::Shared());
    Played().GoTo(MatchPhase::Answering);
    co_await Wait(std::chrono::seconds(seconds));
}

Task<void> OnlineOpponent::TakeTurn() {
    bool isWanted = GetExperimentVariant(ExperimentNames::FtueDailyGoals) != 1 || !NotYourTurnOverlay->node->IsActive();
    for (std::chrono::seconds pause = 5s;; pause = std::min(2 * pause, 80s)) {
        news = {};
        if (!HasNews()) co_await news;
        if (!std::exchange(isWanted, true)) co_await NotYourTurnOverlay->ShowPlayButton();
        const bool hasWatched = co_await AwaitPlayer();
        const Match* found = OnlineMatches() ? OnlineMatches()->Service().Find(Played().Match().UniqueId) : nullptr;
        if (!found) continue;
        try {
            if (co_await BeginLiveReload(*found, hasWatched)) co_return;
        } catch (const std::exception& error) {
            opponentLog.Error("The answer in {} cannot be shown: {}", Played().Match().UniqueId, error.what());
        }
        co_await Wait(pause); // the next response may be complete
    }
}

Task<bool> OnlineOpponent::BeginLiveReload(Match match, bool hasWatched) {
    const bool isNewOpponent = Played().Match().Players.size() < 2 && match.Players.size() > 1;
    std::optional<LoadingCover> cover;
    if (!OnlineMatches()->Boards().GetCachedGameState(match)) cover.emplace("refreshing_match");
    if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
    auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
    cover.reset();
    if (!state) {
        opponentLog.Error("The answer in {} has no board", match.UniqueId);
        co_return false;
    }
    co_await Wait(DelayOf(*state));
    const bool isQuick = match.IsFastMatch() || match.IsFastBotsMatch() || match.IsDuelMatch();
    // No ad comes between the last turn and the result.
    if (!isNewOpponent && !hasWatched && !isQuick && !match.IsComplete())
        co_await game::FeatureHooks::ShowInterstitial("live_reload");
    Played().SetMatch(std::move(match), std::move(*state));
    Played().BeginFreshTurn(false);
    co_return true;
}

} // namespace client
