#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

struct Features;

/// The home screen's button for one of the daily bonuses. The button's layout sets which bonus it is.
class DailyBonusHUDButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Opens the bonus. If no reward is due, shows an alert with the remaining time instead.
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
