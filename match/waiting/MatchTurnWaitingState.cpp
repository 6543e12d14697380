#include "match/waiting/MatchTurnWaitingState.h"

#include "ads/banner/AdRectangle.h"
#include "ads/native/NativeAdView.h"
#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/WackyMode.h"
#include "match/waiting/EndTurnVideo.h"
#include "match/waiting/WackyModeStanding.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "social/profile/PlayerProfilePic.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/PlayerLifecycle.h"
#include "ui/DialogAnimations.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

namespace {

const game::QuibbletTurn* FindLastTurn(const game::QuibbletGameState& state, std::int64_t player) {
    for (int i = state.history_size() - 1; i >= 0; --i)
        if (state.history(i).player_id() == player) return &state.history(i);
    return nullptr;
}

PushNotificationManager* PushNotifications() {
    return ServiceLocator::Social ? ServiceLocator::Social->PushNotifs.get() : nullptr;
}

} // namespace

void MatchTurnWaitingState::Describe(platform::Description& d) {
    d.Bind<&MatchTurnWaitingState::WaitingForPlayerProfile, &MatchTurnWaitingState::AwaitingPlayerTextLabel,
           &MatchTurnWaitingState::TurnSummaryLabel, &MatchTurnWaitingState::LiveMark,
           &MatchTurnWaitingState::NextMatchButton, &MatchTurnWaitingState::NewMatchButton,
           &MatchTurnWaitingState::LobbyButton, &MatchTurnWaitingState::SoloPlace, &MatchTurnWaitingState::SoloButton,
           &MatchTurnWaitingState::Video, &MatchTurnWaitingState::Progress, &MatchTurnWaitingState::ProgressRow,
           &MatchTurnWaitingState::NativeAd, &MatchTurnWaitingState::AdRectangle>();
    d.Bind<&MatchTurnWaitingState::headerSwitch, &MatchTurnWaitingState::playButtonSwitch,
           &MatchTurnWaitingState::wackyModeStanding, &MatchTurnWaitingState::wackyNewMatchButton,
           &MatchTurnWaitingState::wackyNewMatchIcon, &MatchTurnWaitingState::OnPlayClicked>();
    d.Bind<&MatchTurnWaitingState::OnNextMatchClicked, &MatchTurnWaitingState::OnNewMatchClicked,
           &MatchTurnWaitingState::OnLobbyClicked, &MatchTurnWaitingState::OnNextMatchSoloClicked,
           &MatchTurnWaitingState::NotificationButton, &MatchTurnWaitingState::NotificationButtonText,
           &MatchTurnWaitingState::OnNotificationsClicked>();
}

void MatchTurnWaitingState::Setup(const Match& match, const game::QuibbletGameState& state, bool hasNext) {
    CancelTasks(std::array<Object*, 1>{this});
    for (const auto& bar : Progress) bar->node->SetActive(false);
    ProgressRow->SetActive(false);
    hasProgress = hasEnabledNotifications = false;
    NotificationButtonText->SetText(Loc::alize("waiting_tell_me"));
    const game::QuibbletTurn* turn = FindLastTurn(state, match.MyPlayerId);
    isDuel = match.IsDuelMatch();
    headerSwitch->SetState(GetExperimentVariant(ExperimentNames::FtueDailyGoals) == 1 ? "simple" : "normal");
    const bool hasSummary = turn && headerSwitch->State() == "normal";
    headerSwitch->node->SetActive(hasSummary);
    if (hasSummary)
        TurnSummaryLabel->SetText(Loc::alize(game::General, "waiting_last_turn",
                                             {{"points", std::to_string(turn->total_score())},
                                              {"letters", std::to_string(turn->letters_placed_size())}}));
    playButtonSwitch->SetState("waiting");
    playButtonSwitch->node->SetActive(!isDuel);
    isWacky = match.IsWackyMode();
    hasNextMatch = hasNext;
    wackyModeStanding->Setup(match);
    nextUpdate = platform::Seconds(0);
    // Shows or hides the place for the solo puzzle only here. A change while the player waits would move other buttons
    // under the finger.
    SoloPlace->SetActive(HasSoloPuzzle());
    ShowButtons();
    PlaceAd();
}

void MatchTurnWaitingState::UpdateNextMatch(bool hasNext) {
    if (std::exchange(hasNextMatch, hasNext) == hasNext) return;
    ShowButtons();
    IgnoreTapsBriefly(); // avoids accidental taps on buttons that have just changed
}

bool MatchTurnWaitingState::HasSoloPuzzle() const { return !isWacky && game::FeatureHooks::IsFreePuzzleAvailable(); }

void MatchTurnWaitingState::ShowButtons() {
    const auto* mode = isWacky ? WackyMode::GetActiveMatchConfig() : nullptr;
    NextMatchButton->SetActive(hasNextMatch);
    NewMatchButton->SetActive(!hasNextMatch && !isWacky && Feature::IsUnlocked(game::KnownETs::NewMatchBtnFeature));
    wackyNewMatchButton->SetActive(mode);
    if (mode) SafeSetIcon(wackyNewMatchIcon, mode->icon_asset());
    LobbyButton->SetActive(!mode || !hasNextMatch); // hidden beside two other buttons; the arrow at the top leads home
    SoloButton->SetActive(HasSoloPuzzle());
    UpdateNotificationButton();
    OnFrame();
}

bool MatchTurnWaitingState::HasLargeAd() const { return AdRectangle->IsActive() && client::AdRectangle::FitsScreen(); }

/// Shows the progress bars, except above a large ad, because the board needs the room then.
void MatchTurnWaitingState::MakeRoomForBoard() {
    hadLargeAd = HasLargeAd();
    ProgressRow->SetActive(hasProgress && !hadLargeAd);
    UpdateNotificationButton();
}

void MatchTurnWaitingState::UpdateNotificationButton() {
    const bool hasRoom = !isWacky && !NativeAd->node->IsActive() && !ProgressRow->IsActive() && !HasLargeAd();
    NotificationButton->SetActive(!isDuel && !LiveMark->IsActive() && hasRoom && PushNotifications() &&
                                  (hasEnabledNotifications || !PushNotifications()->GetPermissionAnswer()));
}

void MatchTurnWaitingState::OnFrame() {
    if (NativeAd->node->IsActive() && !client::AdRectangle::FitsScreen()) PlaceAd(); // the window was resized
    if (hadLargeAd != HasLargeAd()) MakeRoomForBoard();
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (now < nextUpdate) return;
    nextUpdate = now + platform::Seconds(1);
    if (isDuel || (isWacky && game::DaysSinceInstall(*GameState::Player) > 0))
        Video->node->SetActive(false);
    else
        Video->ApplyEOTRVLimits();
    if (wackyModeStanding->PollEnd()) ShowButtons();
}

platform::Task<void> MatchTurnWaitingState::ShowPlayButton() {
    if (isDuel) co_return; // in a duel, the next turn starts without a tap
    playClicked = {};
    playButtonSwitch->SetState("play");
    co_await playClicked;
    playButtonSwitch->SetState("waiting");
}

void MatchTurnWaitingState::PlaceAd() {
    const bool hasNativeAd = !isDuel && client::AdRectangle::FitsScreen() && NativeAd->ShowOrRefresh();
    NativeAd->node->SetActive(hasNativeAd);
    AdRectangle->SetActive(!isDuel && !hasNativeAd && GetExperimentVariant(ExperimentNames::EndOfTurnMrec) > 0);
    UpdateNotificationButton();
}

void MatchTurnWaitingState::ShowOpponent(const Match& match, bool isLive) {
    const char* textKey = match.Players.size() < 2 ? "waiting_for_finding"
                          : isLive                 ? "waiting_for_text_live"
                                                   : "waiting_for_text";
    AwaitingPlayerTextLabel->SetText(
        match.IsComplete() ? DescribeResult(match) : Loc::alize(textKey, {{"screenName", GetOpponentName(match)}}));
    LiveMark->SetActive(isLive);
    UpdateNotificationButton();
    const PlayerProfile* profile = FindOpponentProfile(match);
    WrapErrors(WaitingForPlayerProfile->InitAsOther(profile ? std::optional(*profile) : std::nullopt));
}

platform::Task<void> MatchTurnWaitingState::ShowProgress(std::vector<TurnProgress> progress) {
    if (isDuel) co_return;
    hasProgress = !progress.empty();
    MakeRoomForBoard();
    for (size_t i = 0; i < progress.size(); ++i) {
        TurnProgressBar& bar = *Progress[i % Progress.size()];
        if (i >= Progress.size()) co_await platform::Wait(std::chrono::seconds(1)); // time to read the previous bar
        co_await bar.Play(progress[i]);
    }
}

platform::Task<bool> MatchTurnWaitingState::AwaitW2ECompleteIfShowing() { return Video->AwaitCompleteIfShowing(); }

platform::Task<void> MatchTurnWaitingState::AskForNotificationPermission() {
    if (hasEnabledNotifications || !PushNotifications()) co_return;
    co_await PushNotifications()->PromptForPermissions();
    hasEnabledNotifications = PushNotifications() && PushNotifications()->GetPermissionAnswer() == true;
    if (hasEnabledNotifications) NotificationButtonText->SetText(Loc::alize("pn_prompt_body"));
    UpdateNotificationButton();
}

void MatchTurnWaitingState::OnNextMatchSoloClicked() {
    Stats::Count(StatsAction::tap_shortcut, {{StatsProp::type, "solo_challenge"}, {StatsProp::trigger, "end_turn"}});
    HomeEntries::Get().OpenFeature(game::KnownETs::FeatureSoloMode, "end_turn");
}

} // namespace client
