#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Arrangers.h"

namespace client {

/// Makes room for a medium rectangle ad (MREC) at the bottom of a screen, so that the ad covers no other widgets.
class AdSpace : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Reserves this height at the bottom of the screen; 0 removes the reserved space.
    void Reserve(float height);

private:
    /// The last row of the screen. While height is reserved for an ad, the row takes up this height, and its contents
    /// are hidden.
    platform::Ref<platform::LayoutItem> HiddenRow;
    platform::Ref<platform::LayoutItem> ShrinkingRow; // a row that may shrink to make room for the ad
    float reservedHeight = 0;
    struct SizesWithoutAd {
        platform::Vec2 minimum, preferred, minimumOfShrinkingRow;
    };
    std::optional<SizesWithoutAd> sizesWithoutAd; // sizes of the rows while no ad is shown
};

/// Shows a medium rectangle ad (MREC) while nothing covers `WatchedNode`.
class AdRectangle : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Whether the screen is tall enough for a medium rectangle ad.
    static bool FitsScreen();

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void SetVisible(bool visible);
    void MakeRoomForAd();
    void RemoveRoomForAd();

    std::string Placement = "MRec";
    /// A widget that the player can tap. The ad is hidden while anything covers this widget.
    platform::Ref<platform::Node> WatchedNode;
    /// A node that is moved up to stay above the ad.
    platform::Ref<platform::Node> RaisedNode;
    std::optional<platform::Vec2> positionWithoutAd; // position of `RaisedNode` while there is no ad
    bool isAllowed = false, isVisible = false;
    platform::Seconds nextUpdate{0}, nextReload{0};
};

} // namespace client
