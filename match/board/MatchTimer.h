#pragma once

#include "app/util/Holds.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Counts down the turn's time while the player plays and no dialog is open.
class MatchTimer : public BoardPart {
public:
    /// Sent when the time has run out, and again if it runs out after an extension.
    platform::Signal<> expired;

    /// Starts the clock, which then runs until the turn ends. Does nothing in a newcomer's mini match, which has no
    /// time limit.
    void BeginTicking();
    /// Pauses the clock until the returned object is destroyed.
    Holds::Hold PauseClock() const { return holds.Acquire(); }
    bool IsTicking() const;

    /// Whether the turn ended by timeout.
    bool HasTimedOut() const { return TimesUpState->IsActive(); }

    void SetTime(int seconds);
    /// Adds time to the current turn. In an online match, also asks the service to extend the turn's deadline.
    void AddTime(int seconds, const std::string& reason = "Time Added");

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { SetAlarmPlaying(false); } // otherwise the alarm would continue to sound
    void UpdateFromMatch();
    void RenderTimeRemaining();
    void ResetAlarm();
    void SetAlarmPlaying(bool isPlaying);
    void ShowState(const platform::Ref<platform::Node>& state);

    platform::Ref<platform::Node> Visuals;
    /// Only one of these nodes is visible at a time. `DoneState` is the trophy of the match's winner.
    platform::Ref<platform::Node> TickingState, TurnDoneState, TimesUpState, DoneState;
    platform::Ref<platform::Text> TimeRemainingLabel, AddedTimeLabel;
    platform::Ref<platform::OpacityGroup> AddedTime;
    platform::Ref<platform::Image> TimeRing; // shows the share of the time that is left
    platform::Tween pulse;
    Holds holds;
    MatchPhase phase = MatchPhase::Idle;
    platform::Seconds lastTick{0};
    bool isTicking = false, isAlarmPlaying = false;
    /// Which signals were already given, so that each is given only once while the time runs out.
    bool hasSignaledExpiry = false, isAlarmStarted = false, hasRungBell = false;
};

} // namespace client
