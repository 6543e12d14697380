// Functions that move, scale, rotate or fade a node. Each tween reads its start value when the movement starts, not
// when the tween is created.
#pragma once

#include "platform/draw/Image.h"
#include "platform/motion/Path.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace platform {

// --- Position
Tween MoveTo(Node& node, Vec2 anchoredPosition, Timing timing);
Tween MoveXTo(Node& node, float anchoredX, Timing timing);
Tween MoveYTo(Node& node, float anchoredY, Timing timing);
Tween MoveLocallyTo(Node& node, Vec3 localPosition, Timing timing);
Tween MoveInWorldTo(Node& node, Vec3 worldPosition, Timing timing);
/// Moves the node along a path through these positions. The speed is constant, apart from the easing in `timing`.
Tween MoveAlong(Node& node, std::vector<Vec2> worldPositions, Timing timing, Path::Shape shape = Path::Shape::Curved);

// --- Size and rotation
Tween ScaleTo(Node& node, Vec3 scale, Timing timing);
Tween ScaleTo(Node& node, float scale, Timing timing);
/// Rotates the node to these angles, in degrees, in the shorter direction.
Tween RotateTo(Node& node, Vec3 rotation, Timing timing);
Tween RotateTo(Node& node, float angle, Timing timing);
/// Rotates the node by an angle, which may be more than a full turn.
Tween RotateBy(Node& node, float degrees, Timing timing);
/// Changes the width or height and keeps the anchors.
Tween WidthTo(Node& node, float width, Timing timing);
Tween HeightTo(Node& node, float height, Timing timing);

// --- Opacity and fill
Tween FadeTo(OpacityGroup& group, float opacity, Timing timing);
Tween FadeTo(Graphic& graphic, float opacity, Timing timing);
Tween FillTo(Image& image, float fillAmount, Timing timing);

// --- Movements out and back, which end exactly where they began.
struct Swing {
    int vibrations = 10;  ///< number of swings during the whole movement, alternately to both sides
    float elasticity = 1; ///< 0 never swings past the start, 1 swings equally far to the other side
};
Tween PunchScale(Node& node, Vec3 amount, Seconds length, Swing swing = {});
Tween PunchAngle(Node& node, float degrees, Seconds length, Swing swing = {});
Tween PunchPosition(Node& node, Vec2 amount, Seconds length, Swing swing = {});
/// Shakes the node by up to `strength` units. With `fades`, the movement becomes weaker towards the end.
Tween Shake(Node& node, float strength, Seconds length, int vibrations = 10, bool fades = true);

/// Stops the tweens of the node, of all nodes below it, and of their components.
void StopTweensWithin(const Node& node);

} // namespace platform
