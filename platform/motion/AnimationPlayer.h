#pragma once

#include "platform/motion/Clips.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Signal.h"

namespace platform {

/// Plays clips that animate the node and its descendants. An event in a clip calls the operation of the same name. The
/// operation is looked up in the components of the node first, then in those of its ancestors.
class AnimationPlayer : public Component {
public:
    static void Describe(Description& d);

    std::string clips; ///< the path of the ClipSet
    std::string endEvent;
    float speed = 1; ///< applies from the next Play

    /// Plays the clip of this state from its beginning, even if it is already playing.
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
