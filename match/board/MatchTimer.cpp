#include "match/board/MatchTimer.h"

#include "app/SoundManager.h"
#include "match/QuibbletsGameboard.h"
#include "platform/motion/Move.h"

namespace client {

using namespace platform;

namespace {
constexpr int bellAt = 10, alarmAt = 5; // seconds left
constexpr auto alarmSound = "TimerLoop";
const Colour alarmColour = Colour::FromBytes(0xD9, 0x35, 0x2B);
} // namespace

void MatchTimer::Describe(Description& d) {
    d.Bind<&MatchTimer::Visuals, &MatchTimer::TimeRemainingLabel, &MatchTimer::TickingState, &MatchTimer::TurnDoneState,
           &MatchTimer::TimesUpState, &MatchTimer::DoneState>();
    d.Optional<&MatchTimer::TimeRing>();
}

void MatchTimer::SetPaused(bool paused) {
    isPaused = paused;
    if (!paused) hasSignaledTurnOver = false;
}

void MatchTimer::Calm() {
    isAlarmed = hasDinged = hasSignaledTurnOver = false;
    pulse.Stop();
    StopSound(alarmSound);
    TimeRemainingLabel->node->SetScale(1);
    TimeRemainingLabel->SetColour(TimeRemainingLabel->GetStyle().colour);
}

void MatchTimer::SetTime(int seconds) {
    Calm();
    Board().Turn().TimeRemaining = float(seconds);
    RenderTimeRemaining();
}

void MatchTimer::AddTime(int seconds) { SetTime(int(Board().Turn().TimeRemaining) + seconds); }

void MatchTimer::OnBeginTurn() {
    isPaused = false; // whoever held it may have gone with the last match
    Calm();
    RenderTimeRemaining();
}

void MatchTimer::OnEndTurn() {
    Show(hasSignaledTurnOver ? TimesUpState : TurnDoneState);
    Calm();
    isTicking = false;
}

void MatchTimer::StopTicking() {
    Calm();
    isTicking = false;
}

void MatchTimer::SetAsDone() {
    Visuals->SetActive(true);
    Show(DoneState);
}

void MatchTimer::Show(const Ref<Node>& state) {
    for (const auto& each : {TickingState, TurnDoneState, TimesUpState, DoneState}) each->SetActive(each == state);
}

void MatchTimer::RenderTimeRemaining() {
    Visuals->SetActive(Board().IsMyTurn() && !Board().PlayedMatch().IsMiniMatch());
    Show(TickingState);
    const float left = std::max(0.f, Board().Turn().TimeRemaining);
    const int seconds = int(std::ceil(left));
    TimeRemainingLabel->SetText(std::to_string(seconds));
    // In steps, so that a screen on which nothing else moves is not drawn anew in every frame.
    const float shown = std::ceil(left * 2) / 2;
    if (TimeRing) TimeRing->fillAmount = std::min(1.f, shown / float(std::max(1, Board().GetTurnTimerSeconds())));
    if (!isTicking) return;
    if (seconds <= bellAt && !std::exchange(hasDinged, true)) PlayClip("TurnBell");
    if (seconds <= alarmAt && !std::exchange(isAlarmed, true)) {
        TimeRemainingLabel->SetColour(alarmColour);
        pulse = ScaleTo(*TimeRemainingLabel->node, 1.2f, {.length = Seconds(.5), .loops = Endless});
        StopSound(alarmSound);
        PlayClip(alarmSound);
    }
}

void MatchTimer::OnFrame() {
    if (!IsTicking() || hasSignaledTurnOver || !Board().IsMyTurn()) return;
    float& left = Board().Turn().TimeRemaining;
    left = std::max(0.f, left - float(MainLoop::Get().FrameDelta().count()));
    RenderTimeRemaining();
    if (left > 0) return;
    hasSignaledTurnOver = true;
    Board().OnTimerExpired();
}

} // namespace client
