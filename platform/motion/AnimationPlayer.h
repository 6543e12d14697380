#pragma once

#include "platform/motion/Clips.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Signal.h"

namespace platform {

/// Plays named clips on its node and the nodes below it. Each time it is enabled, begins with the start state of its
/// clips.
///
/// Each event of a clip names an operation. The event calls this operation on the nearest component that has it, at or
/// above this node. If no component has it, the event calls the handlers of `event`. Tasks wait for the event at a
/// clip's end. If the clip is missing or has no events, `endEvent` is sent instead, so that no task waits for ever.
class AnimationPlayer : public Component {
public:
    static void Describe(Description& d);

    std::string clips; ///< the path of the ClipSet
    std::string endEvent;
    float speed = 1; ///< applies from the next Play

    /// Starts from the beginning, even if the state is already playing.
    void Play(std::string_view state);
    /// Stops the clip and leaves the nodes as they are.
    void Stop() { playing.Stop(); }
    bool IsPlaying() const { return playing.IsRunning(); }

    Signal<const std::string&> event;

private:
    class ClipMotion;
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    const Clip* FindClip(std::string_view state) const;
    void HandleEvent(const std::string& text);

    Tween playing;
};

} // namespace platform
