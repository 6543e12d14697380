#pragma once

#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"

namespace platform {

/// Pictures that fly apart from the middle of the node and fade: once, each time the node appears. Nobody waits for it.
class Burst : public Graphic {
public:
    static void Describe(Description& d);

    Sprite sprite;
    std::vector<Colour> colours; ///< one of them for each piece; none: the graphic's own
    int count = 24;
    float pieceSize = 44; ///< in units
    float speed = 900;    ///< at the start, in units per second
    float gravity = 900;  ///< in units per second, each second
    float time = .9f;     ///< in seconds

    void Play();

private:
    struct Piece {
        Vec2 velocity;
        float size, angle, spin; // in units, radians, radians per second
        Colour colour;
    };
    bool IsLook() const override { return false; } // a copy would burst as well
    void OnEnabled() override { Play(); }
    void OnDisabled() override;
    void Paint(Painter& painter, const Rect& place) override;

    std::vector<Piece> pieces;
    float age = 0; // in seconds
    Tween playing;
};

} // namespace platform
