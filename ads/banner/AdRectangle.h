#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"

namespace client {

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

    std::string Placement = "MRec";
    platform::Ref<platform::Node> Mark; // takes touches
    bool isWanted = false, isVisible = false;
    platform::Seconds nextLook{0}, nextReload{0};
};

} // namespace client
