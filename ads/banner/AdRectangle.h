#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Arrangers.h"

namespace client {

/// Of a screen whose column makes room for a larger ad at its lower end, so that the ad covers nothing.
class AdRoom : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// So much from the lower edge; 0 gives it back.
    void Take(float height);

private:
    platform::Ref<platform::LayoutItem> AdYields;  // the last row, which is not needed meanwhile
    platform::Ref<platform::LayoutItem> AdShrinks; // another one, which is
    float taken = 0;
    struct Rest {
        platform::Vec2 minimum, preferred, minimumOfOther;
    };
    std::optional<Rest> rest; // how large they are else
};

/// On a node that is shown where there is room for a larger ad: `<Node with="AdRectangle" Mark="StartGameBtn"/>`. The
/// network draws it over the game, for players of an experiment, and only while nothing covers the mark.
class AdRectangle : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// On shorter screens there is no place for an ad on the board.
    static bool HasRoom();

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
    void SetVisible(bool visible);
    void MakeRoom();
    void GiveRoomBack();

    std::string Placement = "MRec";
    platform::Ref<platform::Node> Mark;   // takes touches
    platform::Ref<platform::Node> Raised; // stands at the lower edge, and above the ad while there is one
    std::optional<platform::Vec2> rest;   // where it stands else
    bool isWanted = false, isVisible = false;
    platform::Seconds nextLook{0}, nextReload{0};
};

} // namespace client
