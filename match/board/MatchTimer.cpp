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
constexpr int bellAt = 10, alarmAt = 5; // seconds left
constexpr Seconds longestStop(5);       // after longer pauses more time is requested
constexpr int toSend = 30;              // seconds, to submit the turn
constexpr auto alarmSound = "TimerLoop";
const Colour survivorRing = Colour::FromBytes(0xFF, 0x8A, 0x7A);
const Colour alarmColour{1, 0, 0};
} // namespace

void MatchTimer::Describe(Description& d) {
    d.Bind<&MatchTimer::Visuals, &MatchTimer::TimeRemainingLabel, &MatchTimer::TickingState, &MatchTimer::TurnDoneState,
           &MatchTimer::TimesUpState, &MatchTimer::DoneState, &MatchTimer::Added, &MatchTimer::AddedLabel>();
    d.Optional<&MatchTimer::TimeRing>();
}

void MatchTimer::OnCreated() {
    Model().changed.Add(*this, &MatchTimer::UpdateFromMatch);
    UpdateFromMatch();
}

void MatchTimer::UpdateFromMatch() {
    const bool isNew = std::exchange(phase, Model().Phase()) != phase;
    if (phase == MatchPhase::Opened && TimeRing)
        TimeRing->SetColour(Model().Match().LocalType == game::LocalMatchType::SurvivorMode ? survivorRing : Colour());
    if (phase == MatchPhase::Opened || (isNew && phase == MatchPhase::MyTurn)) {
        isTicking = false;
        ResetAlarm();
        RenderTimeRemaining();
    } else if (isNew && phase == MatchPhase::Judged) {
        Show(Model().Turn().TimeRemaining <= 0 ? TimesUpState : TurnDoneState);
        ResetAlarm();
        isTicking = false;
    } else if (isNew && phase == MatchPhase::Over) {
        ResetAlarm();
        isTicking = false;
        Visuals->SetActive(true);
        // DoneState shows a trophy, so only the winner sees it.
        Show(DetermineWinner(Model().State()) == Model().MyPlayerId() ? DoneState : TurnDoneState);
    }
}

void MatchTimer::BeginTicking() {
    isTicking = !Model().Match().IsMiniMatch();
    lastTick = MainLoop::Get().RealTime();
}

bool MatchTimer::IsTicking() const { return isTicking && phase == MatchPhase::Playing && !holds.IsAny(); }

void MatchTimer::ResetAlarm() {
    isAlarmed = hasDinged = hasSignaledTurnOver = false;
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

void MatchTimer::AddTime(int seconds, const std::string& why) {
    SetTime(int(Model().Turn().TimeRemaining) + seconds);
    MatchHooks::TimeNeeded(Model().Match(), int(Model().Turn().TimeRemaining) + toSend, why);
    AddedLabel->SetText(fmt::format("+{}", seconds));
    StopTweens(*Added);
    Added->opacity = 1;
    FadeTo(*Added, 0, {.length = Seconds(.5), .delay = Seconds(2)});
}

void MatchTimer::Show(const Ref<Node>& state) {
    for (const auto& each : {TickingState, TurnDoneState, TimesUpState, DoneState}) each->SetActive(each == state);
}

void MatchTimer::RenderTimeRemaining() {
    Visuals->SetActive(Model().IsMyTurn() && !Model().Match().IsMiniMatch());
    Show(TickingState);
    const float left = std::max(0.f, Model().Turn().TimeRemaining);
    const int seconds = int(std::ceil(left));
    TimeRemainingLabel->SetText(std::to_string(seconds));
    // In half seconds, so that an otherwise still screen is not redrawn in every frame.
    const float shown = std::ceil(left * 2) / 2;
    if (TimeRing) TimeRing->fillAmount = std::min(1.f, shown / float(std::max(1, Model().GetTurnTimerSeconds())));
    if (!isTicking) return;
    if (seconds <= bellAt && !std::exchange(hasDinged, true)) PlayClip("TurnBell");
    if (seconds <= alarmAt && !std::exchange(isAlarmed, true)) {
        TimeRemainingLabel->SetColour(alarmColour);
        pulse = ScaleTo(*TimeRemainingLabel->node, 1.2f, {.length = Seconds(.5), .loops = Endless});
    }
    if (seconds > 0) return;
    pulse.Stop(); // else it would go on behind the dialog about more time
    TimeRemainingLabel->node->SetScale(1);
}

void MatchTimer::OnFrame() {
    if (holds.IsAny()) hasSignaledTurnOver = false; // a dialog may have added time: signal again
    const bool runs = IsTicking() && !hasSignaledTurnOver && !ServiceLocator::UI->IsDialogOpen();
    SetAlarmPlaying(runs && isAlarmed);
    if (!runs) return;
    // Dialogs and the background pause this clock, but not the match's time at the service. After a long pause more
    // time is requested.
    const Seconds now = MainLoop::Get().RealTime();
    if (now - std::exchange(lastTick, now) > longestStop)
        MatchHooks::TimeNeeded(Model().Match(), int(Model().Turn().TimeRemaining) + toSend, "Resumed");
    const float passed = float(MainLoop::Get().FrameDelta().count());
    float& left = Model().Turn().TimeRemaining;
    Model().Turn().TimeTaken += std::min(left, passed);
    left = std::max(0.f, left - passed);
    RenderTimeRemaining();
    if (left > 0) return;
    hasSignaledTurnOver = true;
    expired();
}

} // namespace client
