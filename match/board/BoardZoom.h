#pragma once

#include "match/turn/PlayedMatch.h"
#include "platform/input/PointerEvents.h"
#include "platform/input/WheelHandler.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/ZoomView.h"

namespace client {

/// Enlarges the board for the player while he plays: two fingers pinch it, one moves it, a double tap goes in and out.
/// Whatever the board shows by itself is shown on the whole of it.
class BoardZoom : public ZoomView,
                  public platform::PointerDownHandler,
                  public platform::PointerUpHandler,
                  public platform::PointerClickHandler,
                  public platform::DragHandler,
                  public platform::WheelHandler {
public:
    static void Describe(platform::Description& d);

    /// The whole board again, before something is shown on it.
    platform::Task<void> ResetZoom();
    /// Whether the player sees it.
    bool IsInSight(const platform::Node& cell) const;

    void OnPointerDown(platform::PointerEvent& event) override;
    void OnPointerUp(platform::PointerEvent& event) override;
    void OnPointerClick(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    bool OnWheel(platform::Vec2 mouse, float notches) override;

private:
    void OnCreated() override;
    void Follow();

    /// An experiment: a way back for who does not know the double tap.
    void ShowZoomOutIndicator();
    void ZoomOut();

    platform::Ref<platform::OpacityGroup> zoomOutIndicator;
    std::map<int, platform::Vec2> fingers; // where they are on the screen
    platform::Seconds lastTap{-10};
    bool takesTouches = false, isPinched = false;
};

} // namespace client
