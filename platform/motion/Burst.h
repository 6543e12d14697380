#pragma once

#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"

namespace platform {

/// A particle burst: pictures fly apart from the middle of the node and fade, each time the node appears.
class Burst : public Graphic {
public:
    static void Describe(Description& d);

    Sprite sprite;
    std::vector<Colour> colours; ///< used in turn for the pieces, and multiplied with the graphic's own colour
    int count = 24;
    float pieceSize = 44; ///< in layout units
    float speed = 900;    ///< maximum initial speed of a piece, in units per second
    float gravity = 900;  ///< in units per second squared
    float time = .9f;     ///< how long the pieces are visible, in seconds

    void Play();

private:
    struct Piece {
        Vec2 velocity;
        float size, angle, spin; // size in layout units, angle in radians, spin in radians per second
        Colour colour;
    };
    bool IsPartOfLook() const override { return false; } // excludes bursts from CopyLook, since copies would play again
    void OnEnabled() override { Play(); }
    void OnDisabled() override;
    void Paint(Painter& painter, const Rect& bounds) override;

    std::vector<Piece> pieces;
    float age = 0; // in seconds
    Tween playing;
};

} // namespace platform
