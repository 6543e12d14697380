#pragma once

#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"

namespace client {

/// Counts the turn's time down while it ticks and nothing lies in front of the board. The seconds are those of the
/// saved turn, so that they go on where they were.
class MatchTimer : public BoardPart {
public:
    void BeginTicking() { isTicking = true; }
    /// The turn is not over: it shows no tick.
    void StopTicking();
    bool IsTicking() const { return isTicking && !isPaused; }
    void SetPaused(bool paused);

    void SetTime(int seconds);
    void AddTime(int seconds);
    void OnBeginTurn();
    void OnEndTurn();
    /// The match is over.
    void SetAsDone();
    void RenderTimeRemaining();

    static void Describe(platform::Description& d);

private:
    void OnFrame() override;
    void Calm();
    void Show(const platform::Ref<platform::Node>& state);

    platform::Ref<platform::Node> Visuals;
    platform::Ref<platform::Node> TickingState, TurnDoneState, TimesUpState, DoneState; // one of them shows
    platform::Ref<platform::Text> TimeRemainingLabel;
    platform::Ref<platform::Image> TimeRing; // what is left of the turn
    platform::Tween pulse;
    bool isTicking = false, isPaused = false;
    bool hasSignaledTurnOver = false, isAlarmed = false, hasDinged = false; // each once per turn
};

} // namespace client
