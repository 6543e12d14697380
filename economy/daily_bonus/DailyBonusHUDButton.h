#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

struct Features;

/// The home screen's button for the daily bonus that its layout names. Shows a countdown once everything is claimed.
class DailyBonusHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Opens the bonus, or an alert with the remaining time if nothing is due.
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
