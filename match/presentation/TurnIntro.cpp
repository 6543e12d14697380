#include "match/presentation/TurnIntro.h"

#include "ads/planner/InterstitialPlanner.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "app/util/Culture.h"
#include "app/util/TimeFormat.h"
#include "match/board/BoardButtons.h"
#include "match/board/QuibbletsScoreDisplay.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/MatchTimes.h"
#include "match/lifecycle/OpponentName.h"
#include "match/rules/BoardNames.h"
#include "match/rules/BoardThemes.h"
#include "match/rules/MatchHooks.h"
#include "match/rules/WackyMode.h"
#include "match/turn/TurnRecords.h"
#include "platform/core/Log.h"
#include "platform/motion/Move.h"
#include "social/profile/PlayerStatsGenerator.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

namespace {

const Log introLog("client.QuibbletsGameboard");
constexpr Seconds fadeDuration(.5);
constexpr int warningSeconds = 30; // seconds left to start the turn when a bell rings

std::string SecondsText(int seconds) {
    return Loc::alize(game::General, "matchview_startturnsplash_seconds", {{"seconds", std::to_string(seconds)}});
}

} // namespace

void TurnIntro::Describe(Description& d) {
    d.Bind<&TurnIntro::BoardCover, &TurnIntro::StartMatchSplash, &TurnIntro::StartTurnSplash, &TurnIntro::SplashMyPic,
           &TurnIntro::SplashTheirPic, &TurnIntro::SplashMyName, &TurnIntro::SplashTheirName, &TurnIntro::VsText,
           &TurnIntro::SplashBoard, &TurnIntro::ModeIcon, &TurnIntro::TimeRemainingText, &TurnIntro::ClockArm,
           &TurnIntro::LastTurnText, &TurnIntro::myWinStreakAmt, &TurnIntro::theirWinStreakAmt,
           &TurnIntro::StartWithinText, &TurnIntro::PreviousTurnContainer, &TurnIntro::PreviousTurnLabel,
           &TurnIntro::TurnTheme, &TurnIntro::TurnThemeIcon, &TurnIntro::TurnThemeName,
           &TurnIntro::OnStartTurnClicked>();
}

void TurnIntro::OnCreated() {
    Part<BoardButtons>().speedUpRequested.Add(*this, [this] { splashSkipped.Resolve(); });
}

void TurnIntro::OnFrame() {
    if (StartTurnSplash->node->IsActive()) ShowTimeToStart();
}

void TurnIntro::ShowTimeToStart() {
    const auto& shownMatch = Model().Match();
    const bool hasStartDeadline = shownMatch.IsDuelMatch() && shownMatch.IsWithPerson() && OnlineMatches();
    // Uses the service's version of the match, which has the latest expiry.
    const Match* match = hasStartDeadline ? OnlineMatches()->Service().Find(shownMatch.UniqueId) : nullptr;
    const std::int64_t secondsLeft = match && match->ExpiresOn > 0 ? std::max(0L, match->ExpiresOn - UnixNow()) : -1;
    StartWithinText->node->SetActive(secondsLeft >= 0);
    if (std::exchange(secondsToStart, secondsLeft) == secondsLeft || secondsLeft < 0) return;
    StartWithinText->SetText(
        Loc::alize("start_turn_within", {{"time", FormatTimeDigitalShort(std::chrono::seconds(secondsLeft))}}));
    StartWithinText->SetColour(secondsLeft <= warningSeconds ? *Colour::Parse("#C2412B")
                                                             : StartWithinText->GetStyle().colour);
    if (secondsLeft == warningSeconds) PlayClip("TurnBell");
}

void TurnIntro::Reset(bool isCovered) {
    StopTweensWithin(*BoardCover->node);
    BoardCover->opacity = 1;
    BoardCover->node->SetActive(isCovered);
    StartMatchSplash->node->SetActive(false);
    StartTurnSplash->node->SetActive(false);
}

Task<void> TurnIntro::FadeCover(bool covered) {
    auto& cover = *BoardCover;
    if (!cover.node->IsActive()) cover.opacity = 0;
    if (cover.opacity == (covered ? 1 : 0)) co_return;
    cover.node->SetActive(true);
    co_await FadeTo(cover, covered ? 1 : 0, {fadeDuration});
    cover.node->SetActive(covered);
}

static bool IsDialogOpen() { return ServiceLocator::UI && ServiceLocator::UI->IsDialogOpen(); }

Task<void> TurnIntro::DoTurnIntroIfNecessary() {
    const auto& model = Model();
    const bool isIntroDue = !model.Turn().HasSeenTurnIntro && (model.IsMyTurn() || model.Match().IsComplete());
    // If the player tried to leave during an earlier intro, that intro was interrupted and the board is still covered.
    // Keeps the cover if an intro follows now, and removes it otherwise.
    Reset(isIntroDue && BoardCover->node->IsActive());
    if (!isIntroDue) co_return;
    const auto& history = model.State().history();
    // Shows the match intro before the player's first turn. The opponent may already have taken one turn.
    if (history.size() <= 1 && !model.Match().IsComplete()) co_await DoMatchIntroIfNecessary();
    if (history.empty()) co_return;
    if (history.rbegin()->player_id() == model.MyPlayerId()) {
        if (!model.Match().IsComplete()) introLog.Error("Last turn was ours {}", history.size());
        co_return;
    }
    co_await FadeCover(false);
}

bool TurnIntro::IsVeryFirstTurn() const {
    const auto& model = Model();
    return !game::FeatureHooks::AreTutorialsAndLimitsOff && model.Match().IsPractice &&
           model.State().history().empty() && model.FTUEMatchCount() == 1;
}

Task<void> TurnIntro::DoMatchIntroIfNecessary() {
    // A match in survivor mode is only one round of that mode. Rounds are not logged as matches, and have no intro.
    if (Model().Match().LocalType == game::LocalMatchType::SurvivorMode) co_return;
    Part<TurnRecords>().LogMatchStarted();
    if (Model().Match().IsMiniMatch() || IsVeryFirstTurn()) co_return;
    co_await ShowMatchSplash();
}

Task<void> TurnIntro::ShowMatchSplash() {
    const auto& scores = Part<QuibbletsScoreDisplay>();
    SplashMyName->SetText(GetMyName());
    scores.ShowOpponentName(*SplashTheirName);
    const auto* mode = WackyMode::GetMatchConfig(Model().Match());
    SafeSetActive(ModeIcon, mode != nullptr);
    if (mode) SafeSetIcon(ModeIcon, mode->icon_asset());
    scores.ShowPicture(*SplashMyPic, true);
    scores.ShowPicture(*SplashTheirPic, false);
    ShowWinStreaks();
    splashSkipped = {}; // earlier taps must not skip this splash
    StartMatchSplash->node->SetActive(true);
    StartMatchSplash->opacity = 0;
    co_await FadeCover(true);
    co_await FadeTo(*StartMatchSplash, 1, {fadeDuration});
    PlayClip("MatchStart");
    PunchScale(*VsText, {.3f, .3f, 0}, Seconds(.6), {3, 1});
    co_await EndsWithin(splashSkipped.Wait(), std::chrono::milliseconds(2500));
    co_await FadeTo(*StartMatchSplash, 0, {fadeDuration});
    StartMatchSplash->node->SetActive(false);
}

void TurnIntro::ShowWinStreaks() {
    const Match& match = Model().Match();
    int mine = 0, theirs = 0;
    if (!match.IsPractice && GameState::Player) {
        const auto& player = GameState::Player->record;
        const auto stats = player.player_stats().find(match.Difficulty);
        if (stats != player.player_stats().end()) mine = stats->second.cur_win_streak();
        theirs = PlayerStatsGenerator::GetWinStreak(FindOpponentProfile(match), match.Difficulty);
    }
    for (const auto& [streak, label] : {std::pair(mine, myWinStreakAmt), {theirs, theirWinStreakAmt}}) {
        label->node->SetActive(streak > 0);
        label->SetText(Loc::alize(game::General, "match_summary_streak", {{"streak", FormatNumber(streak)}}));
    }
    // Names the board size, since each size has its own win streaks.
    SplashBoard->SetText(match.IsPractice ? "" : NameBoard(match.Difficulty));
}

void TurnIntro::ShowPreviousTurn() {
    const auto& history = Model().State().history();
    PreviousTurnContainer->opacity = 0;
    if (history.empty()) return;
    PreviousTurnLabel->SetText(Loc::alize(game::General, "match_last_turn_score",
                                          {{"screenName", GetOpponentName(Model().Match())},
                                           {"score", std::to_string(history.rbegin()->total_score())}}));
    FadePreviousScore(true);
}

void TurnIntro::ShowTheme() {
    const auto theme = FindBoardTheme(Model().State().theme());
    TurnTheme->SetActive(theme.has_value());
    if (!theme) return;
    SafeSetSprite(TurnThemeIcon, theme->Icon);
    TurnThemeName->SetText(theme->Name);
}

void TurnIntro::FadePreviousScore(bool fadeIn) { FadeTo(*PreviousTurnContainer, fadeIn ? 1 : 0, {fadeDuration}); }

Task<void> TurnIntro::CountUpSeconds() {
    ClockArm->SetAngle(0);
    RotateBy(*ClockArm, -360, {Seconds(.75), Ease::OutBack});
    const auto shownSeconds = std::make_shared<float>(0.f);
    co_await TweenValue(
        *TimeRemainingText, [shownSeconds] { return *shownSeconds; },
        [shownSeconds, label = TimeRemainingText](float seconds) {
            *shownSeconds = seconds;
            label->SetText(SecondsText(int(seconds)));
        },
        float(Model().GetTurnTimerSeconds()), {fadeDuration});
}

Task<void> TurnIntro::ShowCountDownTimer() {
    if (IsVeryFirstTurn()) co_return co_await FadeCover(false);
    const auto& model = Model();
    startClicked = {};
    ShowPreviousTurn();
    ShowTheme();
    TimeRemainingText->SetText({});
    LastTurnText->SetActive(false);
    StartTurnSplash->node->SetActive(true);
    StartTurnSplash->opacity = 0;
    FadeTo(*StartTurnSplash, 1, {fadeDuration});
    WrapErrors(FadeCover(true));
    PlayClip("TurnStart");
    WrapErrors(CountUpSeconds());

    const auto* opponent = game::FindOpponent(model.State(), model.MyPlayerId());
    const bool isLastTurn = !model.IsStealingAllowed() && model.State().remaining_letters().empty() && opponent &&
                            CountHeldLetters(*opponent) == 0;
    LastTurnText->SetActive(isLastTurn);
    co_await startClicked;
    if (!model.Match().IsFastMatch() && !model.Match().IsFastBotsMatch() && !IsDialogOpen())
        co_await ShowDuePrompt(Transition::StartTurn, InterstitialContext::StartTurn);
    FadePreviousScore(false);
    co_await FadeCover(false);
    StartTurnSplash->node->SetActive(false);
}

} // namespace client
