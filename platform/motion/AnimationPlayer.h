#pragma once

#include "platform/motion/Clips.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Signal.h"

namespace platform {

/// The events of a clip call operations of the nearest component, at or above this node, that has them.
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
