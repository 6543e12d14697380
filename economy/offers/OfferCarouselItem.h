#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

struct Features;

/// What the card with an offer shows at home.
enum class OfferCard { StarterBundle, BasicBundle, Subscription };
/// None for players without such a card, and for newcomers.
std::optional<OfferCard> CurrentOfferCard();

/// The card of the current offer. Each start of the game may bring another one.
class OfferCarouselItem : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnFirstFrame() override;
    void OnClicked() { WrapErrors(Open()); }
    platform::Task<void> Open();
    void Render();

    platform::Ref<StateSwitch> offer;
    platform::Ref<platform::Text> DiscountAmount;
    platform::Ref<platform::Node> discount;
};

/// Once he has seen the pack for new players, it has a round button.
class StarterBundleButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<platform::Text> discountLabel;
};

} // namespace client
