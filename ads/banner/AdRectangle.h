#pragma once

#include "platform/core/MainLoop.h"
#include "platform/scene/Component.h"

namespace client {

/// On what leaves room for a larger ad while it is shown: `<Node with="AdRectangle" AdRectangle.Placement="MRec">`. The
/// network draws it over the game, for players of an experiment.
class AdRectangle : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

    std::string Placement = "MRec";
    bool isShown = false;
    platform::Seconds nextReload{0};
};

} // namespace client
