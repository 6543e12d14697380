#include "match/board/MatchTimer.h"

#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "match/rules/MatchEnd.h"
#include "match/rules/MatchHooks.h"
#include "platform/motion/Move.h"
#include "ui/UIManager.h"

namespace client {

using namespace platform;

namespace {
constexpr int bellSeconds = 10, alarmSeconds = 5; // seconds left when the bell rings and when the alarm starts
constexpr Seconds maxUnreportedPause(5);          // after a longer pause, the game asks the service for more time
constexpr int submissionSeconds = 30;             // added to the requested time, for submitting the turn
constexpr auto alarmSound = "TimerLoop";
const Colour survivorRingColour = Colour::FromBytes(0xFF, 0x8A, 0x7A);
const Colour alarmColour{1, 0, 0};
} // namespace

void MatchTimer::Describe(Description& d) {
    d.Bind<&MatchTimer::Visuals, &MatchTimer::TimeRemainingLabel, &MatchTimer::TickingState, &MatchTimer::TurnDoneState,
           &MatchTimer::TimesUpState, &MatchTimer::DoneState, &MatchTimer::AddedTime, &MatchTimer::AddedTimeLabel>();
    d.Optional<&MatchTimer::TimeRing>();
}

void MatchTimer::OnCreated() {
    Model().changed.Add(*this, &MatchTimer::UpdateFromMatch);
    UpdateFromMatch();
}

void MatchTimer::UpdateFromMatch() {
    const bool hasPhaseChanged = std::exchange(phase, Model().Phase()) != phase;
    if (phase == MatchPhase::Idle && TimeRing)
        TimeRing->SetColour(Model().Match().LocalType == game::LocalMatchType::SurvivorMode ? survivorRingColour
                                                                                            : Colour());
    if (phase == MatchPhase::Idle || (hasPhaseChanged && phase == MatchPhase::StartingTurn)) {
        isTicking = false;
        ResetAlarm();
        RenderTimeRemaining();
    } else if (hasPhaseChanged && phase == MatchPhase::Scoring) {
        ShowState(Model().Turn().TimeRemaining <= 0 ? TimesUpState : TurnDoneState);
        ResetAlarm();
        isTicking = false;
    } else if (hasPhaseChanged && phase == MatchPhase::Over) {
        ResetAlarm();
        isTicking = false;
        Visuals->SetActive(true);
        // DoneState shows a trophy, so only the winner sees it.
        ShowState(DetermineWinner(Model().State()) == Model().MyPlayerId() ? DoneState : TurnDoneState);
    }
}

void MatchTimer::BeginTicking() {
    isTicking = !Model().Match().IsMiniMatch();
    lastTick = MainLoop::Get().RealTime();
}

bool MatchTimer::IsTicking() const { return isTicking && phase == MatchPhase::Playing && !holds.IsHeld(); }

void MatchTimer::ResetAlarm() {
    isAlarmStarted = hasRungBell = hasSignaledExpiry = false;
    pulse.Stop();
    SetAlarmPlaying(false);
    TimeRemainingLabel->node->SetScale(1);
    TimeRemainingLabel->SetColour(TimeRemainingLabel->GetStyle().colour);
}

void MatchTimer::SetAlarmPlaying(bool isPlaying) {
    if (std::exchange(isAlarmPlaying, isPlaying) == isPlaying) return;
    if (isPlaying)
        PlayClip(alarmSound);
    else
        StopSound(alarmSound);
}

void MatchTimer::SetTime(int seconds) {
    ResetAlarm();
    Model().Turn().TimeRemaining = float(seconds);
    RenderTimeRemaining();
}

void MatchTimer::AddTime(int seconds, const std::string& reason) {
    SetTime(int(Model().Turn().TimeRemaining) + seconds);
    MatchHooks::MoreTimeRequested(Model().Match(), int(Model().Turn().TimeRemaining) + submissionSeconds, reason);
    AddedTimeLabel->SetText(fmt::format("+{}", seconds));
    StopTweens(*AddedTime);
    AddedTime->opacity = 1;
    FadeTo(*AddedTime, 0, {.length = Seconds(.5), .delay = Seconds(2)});
}

void MatchTimer::ShowState(const Ref<Node>& state) {
    for (const auto& stateNode : {TickingState, TurnDoneState, TimesUpState, DoneState})
        stateNode->SetActive(stateNode == state);
}

void MatchTimer::RenderTimeRemaining() {
    Visuals->SetActive(Model().IsMyTurn() && !Model().Match().IsMiniMatch());
    ShowState(TickingState);
    const float secondsLeft = std::max(0.f, Model().Turn().TimeRemaining);
    const int wholeSeconds = int(std::ceil(secondsLeft));
    TimeRemainingLabel->SetText(std::to_string(wholeSeconds));
    // Moves the ring in steps of half a second. Otherwise a still screen would be redrawn in every frame.
    const float ringSeconds = std::ceil(secondsLeft * 2) / 2;
    if (TimeRing) TimeRing->fillAmount = std::min(1.f, ringSeconds / float(std::max(1, Model().GetTurnTimerSeconds())));
    if (!isTicking) return;
    if (wholeSeconds <= bellSeconds && !std::exchange(hasRungBell, true)) PlayClip("TurnBell");
    if (wholeSeconds <= alarmSeconds && !std::exchange(isAlarmStarted, true)) {
        TimeRemainingLabel->SetColour(alarmColour);
        pulse = ScaleTo(*TimeRemainingLabel->node, 1.2f, {.length = Seconds(.5), .loops = Endless});
    }
    if (wholeSeconds > 0) return;
    pulse.Stop(); // otherwise the animation would continue behind the offer of more time
    TimeRemainingLabel->node->SetScale(1);
}

void MatchTimer::OnFrame() {
    // The player may get more time while the clock is paused. The clock can then expire again.
    if (holds.IsHeld()) hasSignaledExpiry = false;
    const bool isRunning = IsTicking() && !hasSignaledExpiry && !ServiceLocator::UI->IsDialogOpen();
    SetAlarmPlaying(isRunning && isAlarmStarted);
    if (!isRunning) return;
    // The countdown of the turn pauses while a dialog is open or the game is in the background. The deadline at the
    // service does not pause, so the game requests more time after a long pause.
    const Seconds now = MainLoop::Get().RealTime();
    if (now - std::exchange(lastTick, now) > maxUnreportedPause)
        MatchHooks::MoreTimeRequested(Model().Match(), int(Model().Turn().TimeRemaining) + submissionSeconds,
                                      "Resumed");
    const float elapsed = float(MainLoop::Get().FrameDelta().count());
    float& secondsLeft = Model().Turn().TimeRemaining;
    Model().Turn().TimeTaken += std::min(secondsLeft, elapsed);
    secondsLeft = std::max(0.f, secondsLeft - elapsed);
    RenderTimeRemaining();
    if (secondsLeft > 0) return;
    hasSignaledExpiry = true;
    expired();
}

} // namespace client
