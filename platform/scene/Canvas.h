// What concerns a whole subtree: its place in the draw order, its opacity, its touches and its clipping.
#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// Every full-screen canvas is this wide; its height follows the shape of the screen.
inline constexpr float designWidth = 1242;
inline constexpr float worldHeight = 10;

/// At the root of the scene it covers the screen in design units. Below another canvas it keeps its node's placement,
/// and is drawn in its own place in the order only while it names a band.
///
/// Drawn (and touched) is by band, then by order, then as the tree goes.
class Canvas final : public Component {
public:
    std::string band;
    int order = 0;

    /// Covers the screen anew, after its size changed or the canvas came back to the root.
    void FitScreen();
    static void Describe(Description&);

    /// The names of bands from the lowest up; unknown and empty names are lowest of all.
    static void SetBands(std::vector<std::string> lowestFirst);
    /// What is drawn by itself, lowest first: each subtree without the canvases below it that are in the list as well.
    static std::vector<Canvas*> InDrawOrder();
    /// Whether it is in that list, and not drawn with the canvas above it.
    bool DrawsByItself() const;

private:
    bool IsLook() const override { return true; }
    void OnCreated() override;
};

/// Shows and hides a subtree as a whole. Nested groups multiply.
class OpacityGroup final : public Component {
public:
    float opacity = 1;
    /// Not interactable: catches touches, but its buttons stay dead.
    bool interactable = true;
    /// Not blocking: touches go through to what lies behind.
    bool blocksTouches = true;

    static void Describe(Description&);

private:
    bool IsLook() const override { return true; }
};

/// Cuts off what its children draw outside of the node's rectangle, and their touches.
class ClipArea final : public Component {
    bool IsLook() const override { return true; }
};

} // namespace platform
