#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "modes/collections/CollectionDialogs.h"
#include "modes/ModeSamples.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Resources.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Sets up a collection that began `daysAgo` days ago, regardless of the season. The player owns `tiles` of its tiles.
template <int tiles, int daysAgo = 12> void SetUpCollection(game::LivePlayer& player) {
    UnlockAllFeatures(player);
    const auto* winter = player.Templates().GetEntityTemplateByNameThisIsExpensive("e_collection_winter");
    auto& content =
        const_cast<game::CollectionEventComponent&>(*game::FindComponent<game::CollectionEventComponent>(winter));
    *content.mutable_start_date() =
        game::FromDateTime(GameTime::Now() - std::chrono::days(daysAgo), content.start_date().type());
    const auto events = game::LoadTileEvents(player, GameTime::Now());
    const auto event = std::ranges::find(events, winter->entity_template_id(), &game::TileEvent::Etid);
    auto state = game::GetEventState(player, events, *event);
    for (int i = 0; i < tiles; ++i)
        (*player.record.mutable_cosmetic_state()->mutable_owned_tile_styles())[state.tile_etids(i)] = true;
    for (const char* flag : {"cosmetic_intro", "cosmetic_ending", "collection_event"})
        (*state.mutable_flags())[flag] = 1;
    (*player.record.mutable_collection_event_states())[event->Etid] = std::move(state);
    game::GrantResource(player, game::GetCurrencyEtid(*event->Content, player, GameTime::Now()), 35, GameTime::Now(),
                        game::GrantContextType::Admin);
}

Task<void> OpenCollectionScreen() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await CollectionsView::Open();
}

/// Shows the dialog that reveals a won part of a tile style, here the third of four parts.
Task<void> ShowWonPart() {
    const int etid = RunningCollection::Find()->State.tile_etids(5);
    const_cast<game::CosmeticComponent*>(ET::Find<game::CosmeticComponent>(etid))->set_num_parts_required(4);
    (*GameState::Player->record.mutable_cosmetic_state()->mutable_parts_inventory())[etid] = 3;
    co_await CollectionEventGachaRewardDialog::Display(etid);
}

const Samples collectionsSamples("collections",
                                 {{"Card",
                                   []() -> Task<void> {
                                       co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
                                       co_await ShowEventsCard("CollectionEventCarouselItem");
                                   },
                                   &SetUpCollection<2>},
                                  {"Complete", &OpenCollectionScreen, &SetUpCollection<6>},
                                  {"Ending", &CollectionEventEndingDialog::Display, &SetUpCollection<4, 27>},
                                  {"Introduction", &CollectionEventIntroDialog::Display, &SetUpCollection<0>},
                                  {"Part", &ShowWonPart, &SetUpCollection<2>},
                                  {"Screen", &OpenCollectionScreen, &SetUpCollection<2>},
                                  {"Shop",
                                   [] {
                                       OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable,
                                                            [] { return true; });
                                       return DisplayCollectionShop();
                                   },
                                   &SetUpCollection<2>}});

} // namespace
} // namespace client
