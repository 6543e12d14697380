#pragma once

#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"
#include "platform/scene/Signal.h"

namespace client {

/// A frame with a content that can be enlarged and moved, but whose edges never come in. It knows no gestures; a board
/// derives those it wants and calls what stands here:
///
///     class ZoomedByWheel : public ZoomView, public platform::DragHandler {
///         void OnDrag(platform::PointerEvent& event) override { PanBy(event.movement); }
///         void OnWheel(Vec2 mouse, float turns) { ZoomAt(mouse, Zoom() + turns / 10); }
///     };
///     <ZoomedByWheel fill="" with="ClipArea Image" opacity="0" catch=""><Node name="content">…</Node></ZoomedByWheel>
///
/// Cells stay touchable: a press goes to them, a drag comes here. Whoever lets something fly over the board puts it
/// into the content, and it zooms along.
class ZoomView : public platform::Component {
public:
    static void Describe(platform::Description& d);

    float Zoom() const;
    bool IsZoomedIn() const { return Zoom() > 1.001f; }
    platform::Signal<> changed; // the scale, not the place

    /// The whole content again, at once.
    void Reset();
    /// What lies at that point of the screen stays there.
    void ZoomAt(platform::Vec2 screenPoint, float zoom);
    /// Follows a finger; in points of the screen.
    void PanBy(platform::Vec2 screenMovement);
    /// Ends with the movement, also when something else has stopped it.
    platform::Task<void> ZoomTo(platform::Vec2 place, float zoom, platform::Timing timing);
    /// Brings a node of the content into the frame, as little as it takes.
    void Reveal(const platform::Node& inside, platform::Timing timing);

    /// Where a point of the screen lies in the frame, from its middle.
    platform::Vec2 ToFrame(platform::Vec2 screenPoint) const;
    const platform::Node& Content() const { return *content; }

private:
    void Place(platform::Vec2 place, float zoom);
    platform::Vec2 Clamp(platform::Vec2 place, float zoom) const;

    platform::Ref<platform::Node> content;
    platform::Tween moving;
};

} // namespace client
