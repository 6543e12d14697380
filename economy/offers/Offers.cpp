#include "economy/offers/Offers.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/offers/BuildYourBundleDialog.h"
#include "economy/offers/OfferCarouselItem.h"
#include "economy/offers/OfferDialog.h"
#include "economy/offers/OutOfResources.h"
#include "economy/store/StorePurchaseFlow.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"
#include "state/ProfileMetadata.h"
#include "state/Requirements.h"
#include "ui/dialogs/OutOfPremium.h"
#include "ui/places/HomeCards.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

static void AddPlannedOffers() {
    using namespace game::KnownETs;
    const auto isFeatureAvailable = [](int etid) {
        return IsStoreLoaded() && bool(game::CheckFeature(*GameState::Player, etid, GameTime::Now()));
    };
    // Only one of the two bundles is offered: the newer one if the player has unlocked it, otherwise the older one.
    for (const int etid : {FeatureStarterBundle, FeatureStarterBundle02})
        PlannedPrompts::Get().Add(etid, {.isAvailable =
                                             [isFeatureAvailable, etid](auto&) {
                                                 return isFeatureAvailable(FeatureStarterBundle) &&
                                                        !game::HasPurchasedStarterBundle(*GameState::Player) &&
                                                        isFeatureAvailable(FeatureStarterBundle02) ==
                                                            (etid == FeatureStarterBundle02);
                                             },
                                         .show = &DisplayStarterBundle});
    PlannedPrompts::Get().Add(FeatureProfilePictureBundle,
                              {.isAvailable =
                                   [isFeatureAvailable](auto&) {
                                       // The bundle is not offered offline, because other players could not see the
                                       // picture.
                                       return isFeatureAvailable(FeatureProfilePictureBundle) &&
                                              !ServiceLocator::Social->IsOffline() &&
                                              !game::CanSetCustomProfilePicture(GameState::Player->record);
                                   },
                               .show = [] { return DisplayProfilePictureBundle("automatic"); }});
}

void RegisterOffers(Features& features) {
    for (const OfferLook* look : Offers::All) features.Layout<OfferDialog>(look->Layout);
    features.Layout<BuildYourBundleDialog>("UI/Dialogs/WelcomeBundle/BuildYourBundleDialog");
    HomeEntries::Get().AddEntry<OfferCarouselItem>(HomeCard::StarterBundle, "UI/Carousel/OfferCarouselItem",
                                                   [] { return CurrentOfferCard().has_value(); });
    HomeCards::Get().SetRank(HomeCard::StarterBundle, [] { return HomeCards::Offer; });
    HomeEntries::Get().AddEntry<StarterBundleButton>(HomeShortcut::StarterBundle, "UI/Lobby/StarterBundleButton", [] {
        if (!GameState::Player) return false;
        const game::LivePlayer& player = *GameState::Player;
        const bool isShownFromStart = GetExperimentVariant(ExperimentNames::FtueDetails) != 1;
        return (isShownFromStart || game::CheckFlag(player, "starter_bundle_seen")) &&
               game::CountStartedMatches(player.record) > game::Newcomer::MatchesWithoutOffers &&
               CurrentOfferCard() != OfferCard::StarterBundle && !game::HasPurchasedStarterBundle(player);
    });
    AddPlannedOffers();
    game::FeatureHooks::OfferCustomPicture = &DisplayProfilePictureBundle;
    features.Layout<OutOfResourcesDialog>("UI/Dialogs/OutOfResourcesDialog");
    OfferPremiumPackage = [](int packageEtid) -> platform::Task<void> {
        co_await OfferDialog::Display(packageEtid, Offers::Package, "out_of_resources");
    };
}

} // namespace client
