#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// One reward in a list: its icon, its amount, and its discount or time limit.
class RewardLineItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const game::Grant& grant);
    void Hide();
    /// Destroys the icon.
    void CleanUp();

private:
    /// Shows a grant. Returns false if this widget does not support the type of grant.
    bool RenderGrant(const game::Grant& grant);
    void ShowTimer(const game::Grant& grant);
    void RenderLootTable(int lootTableEtid);

    platform::Ref<platform::Node> Container, IconContainer, DiscountContainer, TimerContainer;
    platform::Ref<platform::Text> QuantityLabel, DiscountLabel, TimerLabel;
};

} // namespace client
