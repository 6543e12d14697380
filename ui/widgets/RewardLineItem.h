#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// One reward of a list: its icon, how much of it, and what is special about it.
class RewardLineItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const game::Grant& grant);
    /// Shows nothing.
    void Hide();
    /// Gives up the icon.
    void CleanUp();

private:
    /// Whether it knows how to show such a grant.
    bool RenderGrant(const game::Grant& grant);
    void ShowTimer(const game::Grant& grant);
    void RenderLootTable(int lootTableEtid);

    platform::Ref<platform::Node> Container, IconContainer, DiscountContainer, TimerContainer;
    platform::Ref<platform::Text> QuantityLabel, DiscountLabel, TimerLabel;
};

} // namespace client
