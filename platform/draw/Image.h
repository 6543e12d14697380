#pragma once

#include "platform/draw/Graphic.h"
#include "platform/draw/Texture.h"

namespace platform {

/// From where and which way a picture that shows only a part of itself is filled.
enum class FillWay { Right, Left, Up, Down, Clockwise, CounterClockwise };

/// Shows a sprite, or a plain colour without one.
class Image : public Graphic {
public:
    static void Describe(Description&);

    Sprite sprite;
    bool keepAspect = false;
    /// Repeats the sprite in its own size instead of stretching it.
    bool tiled = false;
    bool grey = false;
    /// The share of the picture that shows. Round ones begin at the top.
    float fillAmount = 1;
    FillWay fillWay = FillWay::Right;

    /// One pixel of the sprite is one unit.
    void SetNativeSize();

protected:
    void Paint(Painter& painter, const Rect& place) override;
    bool Wish(Axis axis, SizeWish& wish) override;

private:
    void PaintSliced(Painter& painter, const Rect& place) const;
    void PaintTiled(Painter& painter, const Rect& place) const;
    void PaintFilled(Painter& painter, const Rect& place) const;
    std::shared_ptr<const Bitmap> BitmapFor(const Painter& painter, Vec2 size) const;
    /// A rectangle of the sprite, in its units, as shares of the whole texture.
    Rect PartOf(const Rect& inSprite) const;
};

/// Shows a texture, or a part of it that may run over its edges and comes in again on the other side.
class TextureImage : public Graphic {
public:
    static void Describe(Description&);

    std::shared_ptr<const Texture> texture;
    /// In shares of the texture, from its lower left.
    Vec2 partPosition{0, 0}, partSize{1, 1};

private:
    void Paint(Painter& painter, const Rect& place) override;
};

/// Blurs what lies behind it, by 0 to 15. Frozen it keeps the copy it has.
class BlurPanel : public Graphic {
public:
    static void Describe(Description&);

    float strength = 15;
    bool frozen = false;

private:
    void Paint(Painter& painter, const Rect& place) override;
};

} // namespace platform
