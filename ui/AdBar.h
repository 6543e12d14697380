#pragma once

#include "platform/scene/Component.h"
#include "platform/scene/Description.h"
#include "platform/scene/Engine.h"

namespace client {

/// The strip that advertising may take at the edge of the screen. The canvases of the game make room for it; what it
/// must not stand below keeps it away for as long as it is open. UIManager says whether it is there.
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

/// On the root of a screen or dialog that wants the whole height: `<DailyBonusView with="SuppressAdBar">`. The strip
/// comes back when the last of them is gone.
class SuppressAdBar : public platform::Component {
    void OnEnabled() override { ++AdBar::Get().suppressions; }
    void OnDisabled() override { --AdBar::Get().suppressions; }
};

/// Makes room for the strip: the node gives up some of its height, or moves out of the way.
class AdSensitiveUI : public platform::Component {
public:
    static void Describe(platform::Description& d) { d.Optional<&AdSensitiveUI::Resize, &AdSensitiveUI::OffsetY>(); }

private:
    void OnFrame() override;

    bool Resize = false;
    float OffsetY = 200;
    bool AdsVisible = false;
    platform::Vec2 made; // the offsets that it has changed
};

} // namespace client
