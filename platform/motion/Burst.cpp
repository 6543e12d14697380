#include "platform/motion/Burst.h"

#include "platform/core/Random.h"
#include "platform/draw/Painter.h"
#include "platform/scene/Description.h"

namespace platform {

void Burst::Describe(Description& d) {
    Graphic::Describe(d);
    d.Optional<&Burst::sprite, &Burst::colours, &Burst::count, &Burst::pieceSize, &Burst::speed, &Burst::gravity,
               &Burst::time, &Burst::Play>();
}

void Burst::Play() {
    const auto between = [](float low, float high) {
        return std::uniform_real_distribution(low, high)(CosmeticRandom());
    };
    pieces.clear();
    for (int i = 0; i < count; ++i) {
        // Spreads the pieces evenly, so that even a few make a round burst.
        const float angle = (float(i) + between(-.4f, .4f)) / float(count) * 2 * std::numbers::pi_v<float>;
        pieces.push_back({Vec2{std::cos(angle), std::sin(angle)} * (speed * between(.4f, 1)),
                          pieceSize * between(.5f, 1), between(0, 6), between(-6, 6),
                          colours.empty() ? white : colours[size_t(i) % colours.size()]});
    }
    playing.Stop();
    age = 0;
    playing = TweenValue(
                  *this, [] { return 0.f; }, [this](float now) { age = now; }, time, {Seconds(time), Ease::Linear})
                  .OnComplete([this] { pieces.clear(); });
}

void Burst::OnDisabled() {
    playing.Stop();
    pieces.clear();
}

void Burst::Paint(Painter& painter, const Rect& bounds) {
    const float remainingShare = 1 - age / time;
    const auto bitmap = sprite ? sprite.texture->At(painter.PixelsPerUnit() * pieceSize / sprite.Size().x) : nullptr;
    for (const Piece& piece : pieces) {
        const Vec2 centre = bounds.Centre() + piece.velocity * age - Vec2{0, gravity * age * age / 2};
        const float angle = piece.angle + piece.spin * age,
                    halfSize = piece.size / 2 * std::min(1.f, remainingShare * 2);
        const Vec2 along = Vec2{std::cos(angle), std::sin(angle)} * halfSize, up{-along.y, along.x};
        const Colour colour = piece.colour * GetColour();
        painter.AddQuad(bitmap,
                        {{{centre - along + up, {0, 0}},
                          {centre + along + up, {1, 0}},
                          {centre + along - up, {1, 1}},
                          {centre - along - up, {0, 1}}}},
                        colour.WithOpacity(colour.a * std::min(1.f, remainingShare * 3)));
    }
}

} // namespace platform
