#pragma once

#include "platform/motion/Clips.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Signal.h"

namespace platform {

/// Plays clips by name on the nodes below its own. It begins with the clips' start state each time it is switched on.
///
/// An event of a clip goes to the operation of that name, of the nearest component here or above that has one, and else
/// to the handlers of `event`. Flows wait for the event at a clip's end: where a state or its event is missing,
/// `endEvent` comes instead, so that nobody waits for ever.
class AnimationPlayer : public Component {
public:
    static void Describe(Description& d);

    std::string clips; ///< the path of the ClipSet
    std::string endEvent;
    float speed = 1; ///< for what is played from now on

    /// From the beginning, also when it is playing already.
    void Play(std::string_view state);
    /// Everything stays as it stands.
    void Stop() { playing.Stop(); }
    bool IsPlaying() const { return playing.IsRunning(); }

    Signal<const std::string&> event;

private:
    class Playing;
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    const Clip* Find(std::string_view state) const;
    void Raise(const std::string& text);

    Tween playing;
};

} // namespace platform
