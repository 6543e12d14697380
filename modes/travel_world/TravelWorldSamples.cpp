#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/ModeSamples.h"
#include "modes/travel_world/TravelWorldDialogs.h"
#include "modes/travel_world/TravelWorldView.h"
#include "state/Flags.h"
#include "state/Resources.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Sets up a player who has uncovered `places` places, and `squares` squares of the next one.
void SetUpTravel(game::LivePlayer& player, int places, int squares) {
    UnlockAllFeatures(player);
    for (const char* flag : {"travel_world_intro", "has_seen_travel_world_new_feature"})
        (*player.record.mutable_flags())[flag] = 1;
    (*player.record.mutable_flags())["travel_diary_badge"] = places;
    auto& travel = *player.record.mutable_travel_world_state();
    travel.set_did_show_initial_selections(true);
    const auto locations = game::TravelLocations(player);
    for (int i = 0; i < places + (squares > 0); ++i) {
        auto& place = (*travel.mutable_location_states())[locations[std::size_t(i)]];
        place.set_num_pieces(16);
        place.set_completed(i < places);
        for (int square = 0; square < (i < places ? 16 : squares); ++square)
            (*place.mutable_pieces_unlocked())[square * 5 % 16] = true;
        travel.set_current_location(locations[std::size_t(i)]);
    }
    game::GrantResource(player, game::KnownETs::TravelWorldCurrency, 12, GameTime::Now(),
                        game::GrantContextType::Admin);
}

Task<void> OpenWorld() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await TravelWorldView::Open("sample");
}

template <int places, int squares> void SetUpTravelAfter(game::LivePlayer& player) {
    SetUpTravel(player, places, squares);
}

Task<void> ShowTravelCard() {
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await ShowEventsCard("TravelWorldCarouselItem");
}

const Samples travelWorldSamples(
    "travel_world",
    {{"Card", &ShowTravelCard, &SetUpTravelAfter<2, 7>},
     {"Card-complete", &ShowTravelCard, &SetUpTravelAfter<12, 0>},
     {"Choice", &OpenWorld, &SetUpTravelAfter<3, 0>},
     {"Diary", &TravelWorldDiaryDialog::Display, &SetUpTravelAfter<5, 3>},
     {"HowTo", &DisplayTravelRules},
     {"Introduction", [] { return HowToPlayDialog::Display("UI/TravelWorld/TravelWorldNewFeatureDialog"); }},
     {"Place", &OpenWorld, &SetUpTravelAfter<2, 7>},
     {"Shop",
      [] {
          OverrideHookInSample(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
          return DisplayTravelShop();
      },
      &SetUpTravelAfter<2, 7>},
     {"World", &OpenWorld, &SetUpTravelAfter<12, 0>}});

} // namespace
} // namespace client
