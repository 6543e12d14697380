#pragma once

#include "platform/draw/Text.h"
#include "platform/scene/Description.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

struct Features;

/// The offers that the home screen's offer card can show.
enum class OfferCard { StarterBundle, BasicBundle, Subscription };
/// Returns the offer that the card shows now. None if the player is new, or is not in the card's experiment.
std::optional<OfferCard> CurrentOfferCard();

/// The card of the current offer, which may change with each session.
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

/// The home screen's button for the starter bundle.
class StarterBundleButton : public platform::Component {
public:
    static void Describe(platform::Description& d);

private:
    void OnEnabled() override;
    void OnClicked();

    platform::Ref<platform::Text> discountLabel;
};

} // namespace client
