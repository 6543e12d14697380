// Components that affect a whole subtree: its draw order, opacity, touches and clipping.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// Every full-screen canvas is this wide; its height follows the shape of the screen.
inline constexpr float designWidth = 1242;
inline constexpr float worldHeight = 10;

/// A part of the scene with its own place in the draw order, such as the layer for dialogs. At the root of the scene, a
/// canvas covers the whole screen. Inside another canvas, it is drawn as a part of that canvas, unless `band` names one
/// of the bands from SetBands. The order for drawing and touches is by band, then by `order`, then by place in the
/// tree.
class Canvas final : public Component {
public:
    std::string band;
    int order = 0;

    /// Covers the whole screen again. Called after the screen was resized, or after the canvas was moved back to the
    /// root of the scene.
    void FitScreen();
    static void Describe(Description&);

    /// Sets the layers that `band` can name, from the lowest to the highest. Canvases with an unknown or empty band are
    /// drawn below all layers.
    static void SetBands(std::vector<std::string> lowestFirst);
    /// Returns the canvases that are drawn separately, lowest first. If one of them is inside another, the outer canvas
    /// is drawn without the inner one.
    static std::vector<Canvas*> InDrawOrder();
    /// Whether the canvas is drawn separately, and not as a part of the canvas that contains it.
    bool IsDrawnSeparately() const;

private:
    bool IsPartOfLook() const override { return true; }
    void OnCreated() override;
};

/// Sets the opacity of a whole subtree, and whether it reacts to touches. The opacities of nested groups multiply.
class OpacityGroup final : public Component {
public:
    float opacity = 1;
    /// If false, the buttons of the subtree do not react to touches.
    bool interactable = true;
    /// If false, touches go through to what lies behind.
    bool blocksTouches = true;

    static void Describe(Description&);

private:
    bool IsPartOfLook() const override { return true; }
};

/// Clips the drawing and touches of its children to the node's rectangle.
class ClipArea final : public Component {
    bool IsPartOfLook() const override { return true; }
};

} // namespace platform
