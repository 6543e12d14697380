#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

struct Features;

/// Leads to a daily bonus from home, which its layout names. Once all is taken it tells when there is more.
class DailyBonusHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Opens it; before its time it says when that is.
    static platform::Task<void> Open(int etid);

private:
    void OnFirstFrame() override { Render(); }
    void OnFrame() override;
    void Render();
    void OnClick() { WrapErrors(Open(EntityTemplateId)); }

    int EntityTemplateId = 0;
    platform::Ref<platform::Node> ActiveState, InactiveState, BadgeState;
    platform::Ref<platform::Text> CollectInLabel;
    platform::Seconds lastTick{0};
    bool HasLoggedEligible = false;
};

void RegisterDailyBonuses(Features& features);

} // namespace client
