#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Description.h"

namespace client {

/// One prize on the wheel.
class PrizeWheelItemUI : public platform::Component {
public:
    static void Describe(platform::Description& d);
    /// Shows the prize. `probability` is the probability of winning it, from 0 to 1. At 0, no probability is shown.
    void Setup(const game::Grant& grant, double probability);

private:
    platform::Ref<platform::Node> itemIcon;
    /// `TimerLabel` shows how long the player can use the prize, if its time is limited.
    platform::Ref<platform::Text> amountText, chanceText, TimerLabel;
};

/// A wheel with one wedge for each prize. Display only: the prize was drawn and saved before the wheel turns.
class PrizeWheel : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Shows the prizes of a wheel. Returns false if there are none. With `isSold`, also shows the probability of each
    /// prize, as required for spins that cost money.
    bool Setup(int prizeWheelEtid, bool isSold = false);
    /// Turns the wheel to the prize without animation, and highlights it. If there is no prize, only removes the
    /// highlight.
    void SetArrowOnGrant(const std::optional<game::Grant>& grant);
    /// Spins the wheel until the won prize is at the top, and highlights it. If the wheel shows other prizes than those
    /// of the spin, updates them first.
    platform::Task<void> SpinToPrize(game::PrizeWheelRewardGrantedModelEvent spin);
    bool IsSpinning() const { return rotation.IsRunning(); }

    /// Returns the id of the prize's wedge for analytics. It is "none" if there is no prize, and "unknown" if the prize
    /// is not on the wheel.
    std::string GetItemIdWithGrant(const std::optional<game::Grant>& grant) const;

private:
    /// Keeps the prizes upright while the wheel turns, so that a 6 never looks like a 9.
    void OnFrame() override;
    void ShowItems(std::vector<game::PrizeWheelItem> items);
    void AddWedge(std::size_t index, double probability);
    float AngleOf(std::size_t index) const {
        return 360.f * float(index) / float(std::max<std::size_t>(1, items.size()));
    }
    std::optional<std::size_t> Find(const game::Grant& grant) const;

    platform::Ref<platform::Node> wedgeContainer;
    platform::Ref<platform::Image> won; // highlight of the wedge at the top
    float lastAngle = 0;
    float itemDistFromCenter = .63f; // distance of the items from the centre, as a fraction of the radius
    float spinDuration = 4;          // in seconds
    int spinRotations = 5;
    std::vector<game::PrizeWheelItem> items;
    bool showsChances = false;
    platform::Tween rotation;
};

} // namespace client
