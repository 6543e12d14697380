#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// A prize on its wedge.
class PrizeWheelItemUI : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// `share`: how often it wins, of 1; 0 tells nothing.
    void Setup(const game::Grant& grant, double share);

private:
    platform::Ref<platform::Node> itemIcon;
    platform::Ref<platform::Text> amountText, chanceText, TimerLabel;
};

/// A wheel with a wedge for each prize. It only shows: what a spin wins was decided, paid and kept before it turns.
class PrizeWheel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// As the player would see it now. Whether there is anything on it. One that costs money tells how often each wins.
    bool Setup(int prizeWheelEtid, bool isSold = false);
    /// Turns the wheel at once so that this prize is at the top, and lights it. Without one none is lit.
    void SetArrowOnGrant(const std::optional<game::Grant>& grant);
    /// Lays out the prizes of that spin, if they are others, and turns until the won one is at the top and lit.
    platform::Task<void> Land(game::PrizeWheelRewardGrantedModelEvent spin);
    bool IsSpinning() const { return turning.IsRunning(); }

    /// What analytics calls the wedge: "none" without a prize, "unknown" when it is on no wedge.
    std::string GetItemIdWithGrant(const std::optional<game::Grant>& grant) const;

private:
    /// Prizes stay upright while the wheel turns: a 6 never looks like a 9.
    void OnFrame() override;
    void ShowItems(std::vector<game::PrizeWheelItem> items);
    void AddWedge(std::size_t index, double share);
    float AngleOf(std::size_t index) const {
        return 360.f * float(index) / float(std::max<std::size_t>(1, items.size()));
    }
    std::optional<std::size_t> Find(const game::Grant& grant) const;

    platform::Ref<platform::Node> wedgeContainer;
    platform::Ref<platform::Image> won; // the light on the wedge at the top
    float turnedTo = 0;
    float itemDistFromCenter = .63f; // of the radius
    float spinDuration = 4;          // seconds
    int spinRotations = 5;
    std::vector<game::PrizeWheelItem> items;
    bool tellsChances = false;
    platform::Tween turning;
};

} // namespace client
