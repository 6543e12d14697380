#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace client {

/// The ad banner at the top or bottom edge of the screen. The game's canvases shrink to make room for it. Screens that
/// need the whole height hide the banner while they are open. UIManager::MainAdBarVisible returns whether it is
/// visible.
class AdBar : public platform::Object {
public:
    explicit AdBar(platform::Engine&) {}
    static AdBar& Get() { return platform::Engine::Get().Part<AdBar>(); }

    bool IsSuppressed() const { return suppressions > 0; }
    bool isAtTop = false;

private:
    friend class SuppressAdBar;
    int suppressions = 0;
};

/// Hides the ad banner while the component is enabled. Add it to the root of a screen or dialog that needs the whole
/// height.
class SuppressAdBar : public platform::Component {
    void OnEnabled() override { ++AdBar::Get().suppressions; }
    void OnDisabled() override { --AdBar::Get().suppressions; }
};

/// Makes room for the ad banner by shrinking or moving the node.
class AdSensitiveUI : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Optional<&AdSensitiveUI::Resize, &AdSensitiveUI::OffsetY>(); }

private:
    void OnFrame() override;

    bool Resize = false;
    float OffsetY = 200;
    bool AdsVisible = false;
    platform::Vec2 appliedOffsets; // how far the lower edge (x) and the upper edge (y) are moved for the banner
};

} // namespace client
