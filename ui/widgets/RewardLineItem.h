#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"

namespace client {

/// One reward of a list: its icon, its amount, and a discount or time limit.
class RewardLineItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

    void Render(const game::Grant& grant);
    void Hide();
    /// Destroys the icon.
    void CleanUp();

private:
    /// Returns false for a type of grant that it cannot show.
    bool RenderGrant(const game::Grant& grant);
    void ShowTimer(const game::Grant& grant);
    void RenderLootTable(int lootTableEtid);

    platform::Ref<platform::Node> Container, IconContainer, DiscountContainer, TimerContainer;
    platform::Ref<platform::Text> QuantityLabel, DiscountLabel, TimerLabel;
};

} // namespace client
