#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// A frame whose content can be zoomed and moved. Derived classes must handle the gestures and call PanBy and ZoomAt.
class ZoomView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    float Zoom() const;
    bool IsZoomedIn() const { return Zoom() > 1.001f; }
    platform::Signal<> changed; // emitted when the zoom changes, but not when the content moves

    /// Resets the zoom without an animation, so that the whole content is visible.
    void Reset();
    /// Zooms around a point on the screen, which keeps its position.
    void ZoomAt(platform::Vec2 screenPoint, float zoom);
    /// Moves the content, for example when the player drags it. The movement is in screen points.
    void PanBy(platform::Vec2 screenMovement);
    /// Animates the zoom. Completes when the animation ends or is stopped.
    platform::Task<void> ZoomTo(platform::Vec2 position, float zoom, platform::Timing timing);
    /// Moves the content just far enough to show one of its nodes. Does nothing unless the content is zoomed in.
    void Reveal(const platform::Node& child, platform::Timing timing);

    /// Converts a point on the screen to the frame's coordinates. Their origin is the centre of the frame.
    platform::Vec2 ToFrame(platform::Vec2 screenPoint) const;
    const platform::Node& Content() const { return *content; }

private:
    void Place(platform::Vec2 position, float zoom);
    platform::Vec2 Clamp(platform::Vec2 position, float zoom) const;

    platform::Ref<platform::Node> content;
    platform::Tween movement;
};

} // namespace client
