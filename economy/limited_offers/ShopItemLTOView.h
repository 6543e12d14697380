#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Dresses what a layout marks in the colours, pictures and texts that an offer brings along, each found by its id.
class LTOPresentationComponents : public platform::Component {
public:
    template <class Target> struct Marked {
        std::string mapId;
        platform::Ref<Target> target;
        static void Describe(platform::Description& d) { d.Bind<&Marked::mapId, &Marked::target>(); }
    };
    static void Describe(platform::Description& d);
    void SetPresentation(const game::LTOPresentation& presentation);

private:
    std::vector<Marked<platform::Graphic>> colors;
    std::vector<Marked<platform::Image>> sprites;
    std::vector<Marked<platform::Text>> texts;
};

/// An offer for a limited time, in the shop.
class ShopItemLTOView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    platform::Errand<void> Open();
    void OnOpenClicked() { WrapErrors(Open()); }

    platform::Ref<platform::Text> nameLabel, detailsLabel, discountLabel;
    platform::Ref<TimeLeftLabel> timeRemainingLabel;
    platform::Ref<LTOPresentationComponents> presentation;
};

} // namespace client
