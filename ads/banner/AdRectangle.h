#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Arrangers.h"

namespace client {

/// Makes room for a medium rectangle ad (MREC) at the lower end of a screen's column, so that the ad covers nothing.
class AdSpace : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Reserves this height above the lower edge; 0 releases it.
    void Reserve(float height);

private:
    platform::Ref<platform::LayoutItem> HiddenRow;    // the last row, hidden while an ad is shown
    platform::Ref<platform::LayoutItem> ShrinkingRow; // another row, which may shrink while an ad is shown
    float reservedHeight = 0;
    struct SizesWithoutAd {
        platform::Vec2 minimum, preferred, minimumOfShrinkingRow;
    };
    std::optional<SizesWithoutAd> sizesWithoutAd; // the rows' sizes without an ad
};

/// Shows a medium rectangle ad (MREC) while its node is enabled: `<Node with="AdRectangle"
/// WatchedNode="StartGameBtn"/>`. Only for players of an experiment, and only while nothing covers `WatchedNode`. The
/// ad network draws the ad over the game.
class AdRectangle : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Whether the screen is tall enough for an ad below the board.
    static bool FitsScreen();

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void SetVisible(bool visible);
    void ReserveSpace();
    void ReleaseSpace();

    std::string Placement = "MRec";
    platform::Ref<platform::Node> WatchedNode;       // takes touches; the ad is hidden while this node is covered
    platform::Ref<platform::Node> RaisedNode;        // stands at the lower edge, or above the ad if there is one
    std::optional<platform::Vec2> positionWithoutAd; // position of `RaisedNode` without an ad
    bool isAllowed = false, isVisible = false;
    platform::Seconds nextUpdate{0}, nextReload{0};
};

} // namespace client
