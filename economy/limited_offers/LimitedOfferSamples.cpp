#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/offers/OfferDialog.h"
#include "state/LivePlayer.h"
#include "ui/Sample.h"

namespace client {
namespace {

/// Opens an offer that ends in 47 hours, as if the player had bought its first `boughtCount` products.
platform::Task<void> OpenOffer(const char* name, int boughtCount = 0) {
    game::LivePlayer& player = *GameState::Player;
    const auto* record = player.Templates().GetEntityTemplateByNameThisIsExpensive(name);
    auto& state = (*player.record.mutable_lto_state())[record->entity_template_id()];
    state.set_entity_template_id(record->entity_template_id());
    *state.mutable_expires_on() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(47));
    for (int i = 0; i < boughtCount; ++i)
        state.add_purchased_etids(record->components().lto().lto_items(i).iap_entity_template_id());
    co_await OfferDialog::DisplayLto(record->entity_template_id());
}

const Samples limitedOfferSamples("economy/limited_offers",
                                  {
                                      {"BuyAllLTODialog", [] { return OpenOffer("e_lto_secondary_02"); }},
                                      {"HolidayLTODialog", [] { return OpenOffer("e_lto_secondary_03"); }},
                                      {"LTOPromptDialog", [] { return OpenOffer("e_lto_fire_sale_01"); }},
                                      {"MultiOfferLTODialog", [] { return OpenOffer("e_lto_secondary_01", 1); }},
                                  });

} // namespace
} // namespace client
