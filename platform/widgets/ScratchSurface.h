#pragma once

#include "platform/draw/Image.h"

namespace platform {

/// A layer that a finger rubs off, so that what lies behind it shows.
class ScratchSurface : public TextureImage, public PointerDownHandler, public DragHandler {
public:
    ScratchSurface() { catchesTouches = true; }
    static void Describe(Description& d);

    bool canBeErased = true;
    float eraserSize = 150; ///< diameter in units
    /// Sends the erased share, 0 to 1, each time the player erases more of the cover.
    Signal<float> progress;

    /// Restores the whole cover.
    void RestoreCover();
    /// Erases the rest without sending `progress`.
    void Clear();
    float Progress() const;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void OnFirstFrame() override;
    /// Erases the cover along a line. Both points are in pixels of the cover, from its upper left corner.
    void EraseLine(Vec2 from, Vec2 to);
    int CountCovered() const;
    std::optional<Vec2> ToPixel(const PointerEvent& event) const;

    Sprite cover; // the picture that is rubbed off, in its own size
    std::shared_ptr<Bitmap> remaining;
    int initiallyCovered = 0;
    Vec2 lastPixel;
};

} // namespace platform
