#pragma once

#include "app/util/Holds.h"
#include "match/turn/BoardPart.h"
#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace client {

/// Counts the turn's time down while the player plays and nothing lies in front of the board. The seconds are those of
/// the saved turn, so that they go on where they were.
class MatchTimer : public BoardPart {
public:
    /// The time is over. Told again when it runs out once more.
    platform::Signal<> expired;

    /// The player's time runs, until his turn ends.
    void BeginTicking();
    /// It stands still as long as somebody holds it.
    Holds::Hold Hold() const { return holds.Take(); }
    bool IsTicking() const;

    /// Whether the turn ended because its time was over.
    bool HasRunOut() const { return TimesUpState->IsActive(); }

    void SetTime(int seconds);
    /// The match gets it as well. Beside the clock stands for a moment how much it was.
    void AddTime(int seconds, const std::string& why = "Time Added");

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { SoundAlarm(false); } // nobody else would end it
    /// Follows the match.
    void Follow();
    void RenderTimeRemaining();
    void Calm();
    /// It is heard only while the time runs.
    void SoundAlarm(bool isHeard);
    void Show(const platform::Ref<platform::Node>& state);

    platform::Ref<platform::Node> Visuals;
    platform::Ref<platform::Node> TickingState, TurnDoneState, TimesUpState, DoneState; // one of them shows
    platform::Ref<platform::Text> TimeRemainingLabel, AddedLabel;
    platform::Ref<platform::OpacityGroup> Added;
    platform::Ref<platform::Image> TimeRing; // what is left of the turn
    platform::Tween pulse;
    Holds holds;
    MatchPhase phase = MatchPhase::Opened;
    platform::Seconds lastTick{0};
    bool isTicking = false, isAlarmHeard = false;
    bool hasSignaledTurnOver = false, isAlarmed = false, hasDinged = false; // each once per turn
};

} // namespace client
