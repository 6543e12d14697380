#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// How fast the board shows what has happened. A tap ends what is being told and hurries the rest of that turn, more
/// with each; with the button the player chooses for all turns of his own, and the device remembers it. What the other
/// one has done is new to him: that goes faster only when he asks for it there.
class TurnPace : public BoardPart {
public:
    /// Another turn begins. `usual`: how much faster than told it goes when nobody hurries.
    void Begin(float usual = 1.5f, bool followsButton = true);
    /// The turn goes on to the next thing, which takes its time until another tap.
    void TellNext() { isRushed = false; }
    /// By the button or a tap.
    bool IsHurried() const { return isHurried; }
    /// Divides every length.
    float Speed() const { return speed; }
    platform::Seconds Length(double seconds) const { return platform::Seconds(seconds / speed); }
    /// Of what is no part of the turn that is told, and is shorter for those who are in a hurry only.
    platform::Seconds PlainLength(double seconds) const {
        return platform::Seconds(isHurried ? seconds / std::max(speed, hurried) : seconds);
    }
    platform::Task<void> Pause(int milliseconds) const;

    void ShowFastForward(bool shown);
    void OnFastForwardClicked() { KeepFastForward(true); }
    void OnFastForwardClickedOff() { KeepFastForward(false); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void KeepFastForward(bool on);
    void SetFastForward(bool on);
    void ShowChoice(bool on);

    static constexpr float hurried = 3.5f; // with the button
    static constexpr float tapped = 4.5f;  // after the first tap
    static constexpr float rushed = 15;    // what a tap ends: over at once, yet in order
    float usualSpeed = 1.5f, speed = 1.5f;
    mutable double ahead = 0; // so much of the next pause has gone by in the last frame, in which many may end
    bool isRushed = false;
    bool isHurried = false;
    platform::Ref<platform::Node> FastForwardButton, FastForwardOnButton, FastForwardOffButton;
};

} // namespace client
