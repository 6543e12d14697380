#pragma once

#include "match/turn/BoardPart.h"

namespace client {

/// The speed at which the board shows a turn. Each tap speeds up the rest of the turn. The fast-forward button speeds
/// up all of the player's own turns until it is switched off.
class TurnPace : public BoardPart {
public:
    /// Resets the speed for a new turn. `initialSpeed` is the speed without fast-forward.
    void ResetSpeed(float initialSpeed = 1.5f, bool allowsFastForward = true);
    /// Call this when the next animation begins. A tap skips only the animation that is running, so this ends the
    /// skipping.
    void BeginAnimation() { isSkippingAnimation = false; }
    /// Whether the player has sped up the turn, with the fast-forward button or a tap.
    bool IsSpedUp() const { return isSpedUp; }
    /// Returns the current speed as a factor. The lengths of animations are divided by it.
    float Speed() const { return speed; }
    platform::Seconds Duration(double seconds) const { return platform::Seconds(seconds / speed); }
    /// Returns the length of an animation that does not belong to a turn. It keeps its normal length, unless the player
    /// has sped up the board with a tap or the fast-forward button.
    platform::Seconds DurationOutsideTurns(double seconds) const {
        return platform::Seconds(isSpedUp ? seconds / std::max(speed, fastForwardSpeed) : seconds);
    }
    platform::Task<void> Pause(int milliseconds) const;

    void ShowFastForward(bool shown);
    void OnFastForwardClicked() { SaveFastForward(true); }
    void OnFastForwardClickedOff() { SaveFastForward(false); }

    static void Describe(platform::Description& d);

private:
    void OnCreated() override;
    void SaveFastForward(bool on);
    void SetFastForward(bool on);
    void ShowFastForwardState(bool on);

    static constexpr float fastForwardSpeed = 3.5f; // minimum speed with fast-forward
    static constexpr float tapSpeed = 4.5f;         // minimum speed after a tap
    static constexpr float skipSpeed = 15;          // speed for the rest of an animation that was tapped
    float normalSpeed = 1.5f, speed = 1.5f;
    /// By how many seconds the previous pause was too long. The next pause is shortened by this time.
    mutable double overshoot = 0;
    bool isSkippingAnimation = false;
    bool isSpedUp = false;
    platform::Ref<platform::Node> FastForwardButton, FastForwardOnButton, FastForwardOffButton;
};

} // namespace client
