#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Button.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A card that lies face down until it is picked: then it turns over and shows a reward, or that it has none.
class PrizeCard : public platform::Component {
public:
    /// Which back it has.
    enum class Kind { Normal, Exclusive, Jackpot };
    using Reward = std::optional<game::Grant>;

    /// Face down.
    void Deal(Kind kind = Kind::Normal);
    void SetPickable(bool value) { back->interactable = value; }
    /// From a place on the screen to its own.
    platform::Task<void> FlyIn(platform::Vec3 fromWorld, platform::Timing timing);
    platform::Task<void> TurnOver(Reward reward, platform::Seconds length);
    /// It breathes while it waits for a tap, until it turns over. Neighbours do so in turns.
    void Breathe(bool beginsSmaller);
    /// Shows which one was picked.
    void Flash();
    /// At once.
    void ShowFace(const Reward& reward);
    bool IsFaceUp() const { return face->IsActive(); }
    /// Nobody will pick it any more.
    void Fade(platform::Seconds length);

    platform::Signal<> picked;
    static void Describe(platform::Description& d);

private:
    void OnTapped() { picked(); }

    platform::Ref<platform::OpacityGroup> sides; // both lie in it, so that the card can move within its place
    platform::Ref<platform::Button> back;
    platform::Ref<platform::Node> face, lost;
    platform::Ref<platform::Image> flash;
    platform::Tween breath;
    platform::Ref<StateSwitch> kindSwitch;
    platform::Ref<ShopBundleSingleItem> rewardItem;
};

} // namespace client
