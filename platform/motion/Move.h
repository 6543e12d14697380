// Tweens of what nodes have. Places, sizes and turns are read when the movement starts.
#pragma once

#include "platform/draw/Image.h"
#include "platform/motion/Path.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"

namespace platform {

// --- Where it stands
Tween MoveTo(Node& node, Vec2 anchoredPosition, Timing timing);
Tween MoveXTo(Node& node, float anchoredX, Timing timing);
Tween MoveYTo(Node& node, float anchoredY, Timing timing);
Tween MoveLocallyTo(Node& node, Vec3 localPosition, Timing timing);
Tween MoveInWorldTo(Node& node, Vec3 worldPosition, Timing timing);
/// From where it stands through these places in the world, at constant speed but for the ease.
Tween MoveAlong(Node& node, std::vector<Vec2> worldPositions, Timing timing, Path::Shape shape = Path::Shape::Curved);

// --- How large and how it is turned
Tween ScaleTo(Node& node, Vec3 scale, Timing timing);
Tween ScaleTo(Node& node, float scale, Timing timing);
/// The shorter way round, in degrees about each axis.
Tween TurnTo(Node& node, Vec3 rotation, Timing timing);
Tween TurnTo(Node& node, float angle, Timing timing);
/// Turns the node so much further, full turns included.
Tween TurnBy(Node& node, float degrees, Timing timing);
/// The width or height with the present anchors.
Tween WidthTo(Node& node, float width, Timing timing);
Tween HeightTo(Node& node, float height, Timing timing);

// --- How it looks
Tween FadeTo(OpacityGroup& group, float opacity, Timing timing);
Tween FadeTo(Graphic& graphic, float opacity, Timing timing);
Tween FillTo(Image& image, float fillAmount, Timing timing);

// --- Out and back again: these end exactly where they began.
struct Swing {
    int vibrations = 10;  ///< over the whole time
    float elasticity = 1; ///< 0 never swings past the start, 1 as far as to the other side
};
Tween PunchScale(Node& node, Vec3 amount, Seconds length, Swing swing = {});
Tween PunchAngle(Node& node, float degrees, Seconds length, Swing swing = {});
Tween PunchPosition(Node& node, Vec2 amount, Seconds length, Swing swing = {});
/// Trembles about its place, so many units far, less and less when it fades.
Tween Shake(Node& node, float strength, Seconds length, int vibrations = 10, bool fades = true);

/// All that moves the node, anything below it, or their components.
void StopTweensWithin(const Node& node);

} // namespace platform
