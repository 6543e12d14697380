#pragma once

#include "platform/core/Task.h"
#include "platform/draw/Image.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Canvas.h"
#include "platform/widgets/Button.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// A card that lies face down until the player picks it. Then it turns over and shows a reward, or that the game is
/// lost.
class PrizeCard : public platform::Component {
public:
    /// The design of the card's back.
    enum class Kind { Normal, Exclusive, Jackpot };
    using Reward = std::optional<game::Grant>;

    /// Places the card face down again.
    void Deal(Kind kind = Kind::Normal);
    void SetPickable(bool value) { back->interactable = value; }
    /// Moves the card from a position on the screen to its own place.
    platform::Task<void> FlyIn(platform::Vec3 fromWorld, platform::Timing timing);
    platform::Task<void> TurnOver(Reward reward, platform::Seconds length);
    /// Makes the card pulse until it turns over. `beginsSmaller` alternates between neighbouring cards, so that they
    /// pulse in opposite phase.
    void Pulse(bool beginsSmaller);
    /// Highlights the picked card.
    void Flash();
    /// Turns the card over without animation.
    void ShowFace(const Reward& reward);
    bool IsFaceUp() const { return face->IsActive(); }
    /// Fades the card, which can then no longer be picked.
    void Fade(platform::Seconds length);

    platform::Signal<> picked;
    static void Describe(platform::Description& d);

private:
    void OnTapped() { picked(); }

    /// Parent of the face and the back; it moves while the card itself keeps its place in the layout.
    platform::Ref<platform::OpacityGroup> sides;
    platform::Ref<platform::Button> back;
    platform::Ref<platform::Node> face, lost;
    platform::Ref<platform::Image> flash;
    platform::Tween pulse;
    platform::Ref<StateSwitch> kindSwitch;
    platform::Ref<ShopBundleSingleItem> rewardItem;
};

} // namespace client
