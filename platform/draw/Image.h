#pragma once

#include "platform/draw/Graphic.h"
#include "platform/draw/Texture.h"

namespace platform {

/// The direction in which a partly visible image grows, for example in a progress bar.
enum class FillDirection { Right, Left, Up, Down, Clockwise, CounterClockwise };

/// Shows a sprite. Without a sprite, fills its rectangle with a single colour.
class Image : public Graphic {
public:
    static void Describe(Description&);

    Sprite sprite;
    bool keepAspect = false;
    /// Repeats the sprite in its own size instead of stretching it.
    bool tiled = false;
    bool grey = false;
    /// The visible share of the picture. A clockwise or counter-clockwise fill begins at the top.
    float fillAmount = 1;
    FillDirection fillDirection = FillDirection::Right;

    /// Resizes the node to the sprite, at one unit per pixel.
    void SetNativeSize();

protected:
    void Paint(Painter& painter, const Rect& bounds) override;
    bool GetSizeHint(Axis axis, SizeHint& hint) override;

private:
    void PaintSliced(Painter& painter, const Rect& bounds) const;
    void PaintTiled(Painter& painter, const Rect& bounds) const;
    void PaintFilled(Painter& painter, const Rect& bounds) const;
    std::shared_ptr<const Bitmap> BitmapFor(const Painter& painter, Vec2 size) const;
    /// Converts a rectangle within the sprite to coordinates in the whole texture, from 0 to 1.
    Rect ToTextureCoordinates(const Rect& inSprite) const;
};

/// Shows a texture, or a part of it. If the part extends beyond the texture's edges, the texture repeats there.
class TextureImage : public Graphic {
public:
    static void Describe(Description&);

    std::shared_ptr<const Texture> texture;
    /// The part of the texture that is shown. The coordinates go from 0 to 1 and begin at the lower left corner.
    Vec2 partPosition{0, 0}, partSize{1, 1};

private:
    void Paint(Painter& painter, const Rect& bounds) override;
};

/// Blurs what lies behind it, with a strength from 0 to 15. If frozen, it keeps the last blurred copy.
class BlurPanel : public Graphic {
public:
    static void Describe(Description&);

    float strength = 15;
    bool frozen = false;

private:
    void Paint(Painter& painter, const Rect& bounds) override;
};

} // namespace platform
