#pragma once

#include "platform/draw/Image.h"

namespace platform {

/// A layer that a finger rubs off, so that what lies behind it shows.
class ScratchSurface : public TextureImage, public PointerDownHandler, public DragHandler {
public:
    ScratchSurface() { catches = true; }
    static void Describe(Description& d);

    bool takesInput = true;
    float eraserSize = 150; ///< diameter in units
    /// Sends the erased share, 0 to 1, each time it grows.
    Signal<float> progress;

    /// Restores the whole cover.
    void Cover();
    /// Erases the rest without sending `progress`.
    void Clear();
    float Progress() const;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void OnFirstFrame() override;
    /// Erases along a line, in pixels from the upper left corner.
    void Rub(Vec2 from, Vec2 to);
    int CountCovered() const;
    std::optional<Vec2> PlaceOf(const PointerEvent& event) const;

    Sprite cover; // drawn in its own size
    std::shared_ptr<Bitmap> left;
    int whole = 0;
    Vec2 last;
};

} // namespace platform
