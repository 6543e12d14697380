#include "economy/limited_offers/ShopItemLTOView.h"

#include "app/GameState.h"
#include "economy/offers/OfferDialog.h"
#include "economy/shop/ItemSeller.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

const platform::Log limitedOffersLog("client.LimitedOffers");

/// For each widget whose id is a key in `values`, calls `use` with the widget and the value.
template <class Marks, class Values, class Use> void Apply(const Marks& marks, const Values& values, Use use) {
    for (const auto& mark : marks)
        if (const auto found = values.find(mark.mapId); found != values.end() && mark.target)
            use(*mark.target, found->second);
}

} // namespace

void LTOPresentationComponents::Describe(platform::Description& d) {
    using Presentation = LTOPresentationComponents;
    d.Optional<&Presentation::colors, &Presentation::sprites, &Presentation::texts>();
}

void LTOPresentationComponents::SetPresentation(const game::LTOPresentation& presentation) {
    Apply(colors, presentation.colors(), [](platform::Graphic& graphic, const std::string& text) {
        if (const auto colour = platform::Colour::Parse(text))
            graphic.SetColour(*colour);
        else
            limitedOffersLog.Error("Failed to parse {}", text);
    });
    Apply(sprites, presentation.sprites(),
          [](platform::Image& image, const std::string& path) { SetSprite(image, path); });
    Apply(texts, presentation.texts(),
          [](platform::Text& label, const game::LocalizationKey& key) { label.SetText(Loc::alize(key)); });
}

void ShopItemLTOView::Describe(platform::Description& d) {
    using View = ShopItemLTOView;
    ShopItemView::Describe(d);
    d.Bind<&View::nameLabel, &View::timeRemainingLabel>();
    d.Optional<&View::detailsLabel, &View::discountLabel, &View::presentation, &View::OnOpenClicked>();
}

void ShopItemLTOView::Render(std::shared_ptr<const game::ShopItem> item) {
    ShopItemView::Render(item);
    const int etid = item->lto_entity_template_id();
    const auto* offer = ET::Find<game::LimitedTimeOfferComponent>(etid);
    const auto& states = GameState::Player->record.lto_state();
    const auto state = states.find(etid);
    if (!offer || state == states.end()) {
        limitedOffersLog.Error("No LtoEntityTemplateId set on the ShopItem for a ShopItemLTOView");
        return;
    }
    SafeSetText(nameLabel, game::IAPLocalizationSheet, offer->title_key());
    SafeSetText(detailsLabel, game::IAPLocalizationSheet, offer->details_key());
    SafeSetText(discountLabel, game::IAPLocalizationSheet, offer->discount_key());
    if (presentation) presentation->SetPresentation(offer->presentation());
    timeRemainingLabel->Show({.End = game::ToTime(state->second.expires_on()), .Format = [](platform::TimeSpan left) {
                                  return left.count() > 0 ? FormatTimeLeft(left, 3)
                                                          : Loc::alize(game::IAPLocalizationSheet, "lto_expired");
                              }});
}

/// Opens the offer's own dialog.
platform::DetachedTask<void> ShopItemLTOView::Open() {
    const bool didBuy = co_await OfferDialog::DisplayLto(Item()->lto_entity_template_id());
    if (!didBuy || !node) co_return;
    if (auto* shop = node->GetUpwards<ItemSeller>()) shop->Refresh();
}

} // namespace client
