#include "match/waiting/OnlineOpponent.h"

#include "analytics/Stats.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "lobby/HomeEntries.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/OpponentName.h"
#include "modes/solo/SoloModeManager.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "ui/Loc.h"

namespace client {

using namespace platform;

namespace {

const Log logger("client.QuibbletsGameboard");
constexpr Seconds pollPeriod(30);

} // namespace

void OnlineOpponent::Describe(Description& d) {
    d.Bind<&OnlineOpponent::NotYourTurnOverlay, &OnlineOpponent::WaitingForPlayerProfile,
           &OnlineOpponent::AwaitingPlayerTextLabel, &OnlineOpponent::SoloButton,
           &OnlineOpponent::OnNextMatchSoloClicked>();
}

void OnlineOpponent::OnCreated() {
    Played().changed.Add(*this, &OnlineOpponent::Follow);
    if (!ServiceLocator::Matches) return;
    const auto tell = [this](const Match& match) {
        if (match.UniqueId == Played().Match().UniqueId && HasNews()) news.Resolve();
    };
    ServiceLocator::Matches->OnMatchUpdated.Add(*this, tell);
    ServiceLocator::Matches->Bots().OnBotMatchTurnStarted.Add(*this, [this](const Match& match) {
        if (match.UniqueId == Played().Match().UniqueId) ShowLiveDisplay(true);
    });
}

bool OnlineOpponent::PlaysIn(const Match& match) const { return !match.IsPractice && OnlineMatches(); }

void OnlineOpponent::Follow() {
    const bool isWaiting = Played().Phase() == MatchPhase::Answering && PlaysIn(Played().Match());
    if (isWaiting && !NotYourTurnOverlay->IsActive()) {
        isLiveOverlayVisible = false;
        PopulateWaitingOverlay();
    }
    NotYourTurnOverlay->SetActive(isWaiting);
}

void OnlineOpponent::PopulateWaitingOverlay() {
    lastWaitingMatchPollTime = MainLoop::Get().RealTime();
    const Match& match = Played().Match();
    const PlayerProfile* profile = FindOpponentProfile(match);
    const char* text = match.Players.size() < 2 ? "waiting_for_finding"
                       : isLiveOverlayVisible   ? "waiting_for_text_live"
                                                : "waiting_for_text";
    AwaitingPlayerTextLabel->SetText(Loc::alize(game::General, text, {{"screenName", GetOpponentName(match)}}));
    WrapErrors(WaitingForPlayerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
    SoloButton->SetActive(ServiceLocator::SoloModeManager && ServiceLocator::SoloModeManager->IsFreeDayPlayable());
}

void OnlineOpponent::OnNextMatchSoloClicked() {
    Stats::Count(StatsAction::tap_shortcut, {{StatsProp::type, "solo_challenge"}, {StatsProp::trigger, "end_turn"}});
    HomeEntries::Get().Go(game::KnownETs::FeatureSoloMode, "end_turn");
}

void OnlineOpponent::ShowLiveDisplay(bool isLive) {
    if (!NotYourTurnOverlay->IsActive() || std::exchange(isLiveOverlayVisible, isLive) == isLive) return;
    PopulateWaitingOverlay();
}

void OnlineOpponent::OnFrame() {
    if (!NotYourTurnOverlay->IsActive() || !OnlineMatches()) return;
    const Seconds now = MainLoop::Get().RealTime();
    if (now - lastWaitingMatchPollTime < pollPeriod) return;
    lastWaitingMatchPollTime = now;
    WrapErrors(OnlineMatches()->Service().RefreshMatches(false));
}

bool OnlineOpponent::HasNews() const {
    const Match& shown = Played().Match();
    const Match* now = OnlineMatches() ? OnlineMatches()->Service().Find(shown.UniqueId) : nullptr;
    return now && (now->IsComplete() || now->IsMyTurn()) && now->LastMoveOn != shown.LastMoveOn;
}

Task<void> OnlineOpponent::TakeTurn() {
    while (true) {
        news = {};
        if (!HasNews()) co_await news;
        const Match* found = OnlineMatches() ? OnlineMatches()->Service().Find(Played().Match().UniqueId) : nullptr;
        if (!found) continue;
        Match match = *found;
        if (match.OpponentId() > 0) co_await ServiceLocator::Social->LoadPlayerProfiles({match.OpponentId()});
        auto state = co_await OnlineMatches()->Boards().FetchMatchState(match);
        if (!state) { // it may come whole the next time
            logger.Error("The answer in {} has no board", match.UniqueId);
            co_await Wait(std::chrono::seconds(5));
            continue;
        }
        Played().SetMatch(std::move(match), std::move(*state));
        Played().BeginFreshTurn(false);
        co_return;
    }
}

} // namespace client
