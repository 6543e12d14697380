#pragma once

#include "platform/draw/Image.h"

namespace platform {

/// A layer that a finger rubs off, so that what lies behind it shows.
class ScratchSurface : public TextureImage, public PointerDownHandler, public DragHandler {
public:
    ScratchSurface() { catches = true; }
    static void Describe(Description& d);

    bool takesInput = true;
    float eraserSize = 150; ///< across, in units
    /// The share that is gone, from 0 to 1, each time that it grows.
    Signal<float> progress;

    /// All of it lies there again.
    void Cover();
    /// The rest goes as well; nobody is told.
    void Clear();
    float Progress() const;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void OnFirstFrame() override;
    /// Along a line, in units from the upper left corner.
    void Rub(Vec2 from, Vec2 to);
    int CountCovered() const;
    std::optional<Vec2> PlaceOf(const PointerEvent& event) const;

    Sprite cover; // in its own size
    std::shared_ptr<Bitmap> left;
    int whole = 0;
    Vec2 last;
};

} // namespace platform
