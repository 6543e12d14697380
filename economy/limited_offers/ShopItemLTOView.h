#pragma once

#include "economy/shop/ShopItemView.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the colours, pictures and texts of a limited-time offer in the widgets of a layout. The layout gives each
/// widget an id, and the offer contains a value for each id.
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

/// The shop's card for a limited-time offer.
class ShopItemLTOView : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    platform::DetachedTask<void> Open();
    void OnOpenClicked() { WrapErrors(Open()); }

    platform::Ref<platform::Text> nameLabel, detailsLabel, discountLabel;
    platform::Ref<TimeLeftLabel> timeRemainingLabel;
    platform::Ref<LTOPresentationComponents> presentation;
};

} // namespace client
