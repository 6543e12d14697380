#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// A frame whose content can be zoomed and moved, but never so far that its edges show. It handles no gestures: a board
/// derives from it and calls its functions:
///
///     class ZoomedByWheel : public ZoomView, public platform::DragHandler {
///         void OnDrag(platform::PointerEvent& event) override { PanBy(event.movement); }
///         void OnWheel(Vec2 mouse, float turns) { ZoomAt(mouse, Zoom() + turns / 10); }
///     };
///     <ZoomedByWheel fill="" with="ClipArea Image" opacity="0" catch=""><Node name="content">…</Node></ZoomedByWheel>
///
/// Cells stay touchable: they receive presses, and the view receives drags. Put anything that flies over the board into
/// the content, so that it zooms as well.
class ZoomView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    float Zoom() const;
    bool IsZoomedIn() const { return Zoom() > 1.001f; }
    platform::Signal<> changed; // emitted when the zoom changes, but not when the content moves

    /// Shows the whole content again, without an animation.
    void Reset();
    /// Zooms around a point of the screen, which stays in place.
    void ZoomAt(platform::Vec2 screenPoint, float zoom);
    /// Moves the content with a finger. The movement is in points of the screen.
    void PanBy(platform::Vec2 screenMovement);
    /// Completes when the animation ends or is stopped.
    platform::Task<void> ZoomTo(platform::Vec2 position, float zoom, platform::Timing timing);
    /// Moves the content just far enough to show one of its nodes.
    void Reveal(const platform::Node& inside, platform::Timing timing);

    /// Converts a point of the screen to the frame's coordinates, relative to its centre.
    platform::Vec2 ToFrame(platform::Vec2 screenPoint) const;
    const platform::Node& Content() const { return *content; }

private:
    void Place(platform::Vec2 position, float zoom);
    platform::Vec2 Clamp(platform::Vec2 position, float zoom) const;

    platform::Ref<platform::Node> content;
    platform::Tween moving;
};

} // namespace client
