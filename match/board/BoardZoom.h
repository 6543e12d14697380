#pragma once

#include "match/turn/MatchModel.h"
#include "platform/input/PointerEvents.h"
#include "platform/input/WheelHandler.h"
#include "platform/scene/Canvas.h"
#include "ui/widgets/ZoomView.h"

namespace client {

/// Lets the player zoom the board during a turn, with two fingers, a double tap or the mouse wheel. When the turn ends,
/// the whole board is shown again.
class BoardZoom : public ZoomView,
                  public platform::PointerDownHandler,
                  public platform::PointerUpHandler,
                  public platform::PointerClickHandler,
                  public platform::DragHandler,
                  public platform::WheelHandler {
public:
    static void Describe(platform::Description& d);

    /// Zooms out, so that the whole board is visible.
    platform::Task<void> ResetZoom();
    /// Whether the middle of the cell is in the visible part of the board.
    bool IsCellVisible(const platform::Node& cell) const;

    void OnPointerDown(platform::PointerEvent& event) override;
    void OnPointerUp(platform::PointerEvent& event) override;
    void OnPointerClick(platform::PointerEvent& event) override;
    void OnDrag(platform::PointerEvent& event) override;
    bool OnWheel(platform::Vec2 mouse, float notches) override;

private:
    void OnCreated() override;
    void UpdateFromMatch();

    /// Shows the button that zooms out if the board is zoomed in; otherwise hides it. The button appears only in an
    /// experiment.
    void ShowZoomOutIndicator();
    void ZoomOut();

    platform::Ref<platform::OpacityGroup> zoomOutIndicator;
    std::map<int, platform::Vec2> fingers; // position of each finger on the screen, by pointer
    platform::Seconds lastTap{-10};
    bool acceptsTouches = false, isPinching = false;
};

} // namespace client
