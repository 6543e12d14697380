#include "match/presentation/TurnCardOffer.h"

#include "ads/offers/AdOffers.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/store/StorePurchaseFlow.h"
#include "match/board/OtherMatches.h"
#include "match/turn/TurnCard.h"
#include "services/reporting/AdjustManager.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"
#include "ui/RewardLook.h"

namespace client {

namespace KnownETs = game::KnownETs;

static constexpr int turnsBetweenOffers = 9;

void TurnCardOffer::Describe(platform::Description& d) {
    d.Bind<&TurnCardOffer::AdFreeContainer, &TurnCardOffer::DurationLabel, &TurnCardOffer::AdFreePrice,
           &TurnCardOffer::DurationDescriptionLabel, &TurnCardOffer::AdRectangle, &TurnCardOffer::AdElements,
           &TurnCardOffer::OnAdFreeClicked>();
}

void TurnCardOffer::UpdateFromMatch() {
    if (std::exchange(phase, Model().Phase()) == phase) return;
    const bool isCardShown = IsTurnCardDue(Model());
    const bool hasRoom = isCardShown && !Part<OtherMatches>().IsLobbyButtonShown();
    const bool hasBundle = hasRoom && CanShowAdFreeBundle();
    AdFreeContainer->SetActive(hasBundle);
    AdRectangle->SetActive(isCardShown && !hasBundle && !Model().IsInFTUEMatches());
    AdElements->node->SetActive(hasRoom && !hasBundle && !IsAdRectangleShown() && AdElements->ShowOrRefresh());
    if (hasBundle) RenderAdFreeBundle();
}

bool TurnCardOffer::IsAdRectangleShown() const {
    return AdRectangle->IsActive() && GetExperimentVariant(ExperimentNames::MrecAds) > 0;
}

bool TurnCardOffer::IsShown() const {
    return AdFreeContainer->IsActive() || AdElements->node->IsActive() || IsAdRectangleShown();
}

bool TurnCardOffer::CanShowAdFreeBundle() const {
    return ServiceLocator::Ads && game::SeesAds(*GameState::Player, GameTime::Now()) && IsAdFreeBundleForSale() &&
           GameState::Player->record.turns_since_ad_free_prompt_bundle() > turnsBetweenOffers;
}

void TurnCardOffer::RenderAdFreeBundle() {
    WrapErrors(Enqueue(game::CreateAdFreeBundleViewedCommand()));
    if (ServiceLocator::Adjust) ServiceLocator::Adjust->LogEvent("see_offer");
    const int product = GetAdFreeBundle();
    AdFreePrice->Show(product);
    const auto* iap = game::FindComponent<game::IAPComponent>(*GameState::Player, product);
    int minutes = 0;
    for (const auto& grant : iap ? game::GetRequirementPassingGrants(*GameState::Player, iap->grants(), GameTime::Now())
                                 : std::vector<game::Grant>())
        if (grant.grant_type() == game::ExtendAdFreeGrant) minutes = grant.grant_amount();
    DurationLabel->SetText(AdFreeText(minutes));
    const bool isWeek = GetExperimentVariant(ExperimentNames::AdFreeBundle01) == 2;
    DurationDescriptionLabel->SetText(Loc::alize(isWeek ? "ad_free_bundle_week" : "ad_free_bundle_month"));
}

void TurnCardOffer::OnAdFreeClicked() { WrapErrors(Buy()); }

platform::DetachedTask<void> TurnCardOffer::Buy() {
    if (co_await PurchaseProduct(GetAdFreeBundle(), "start_turn") && node) AdFreeContainer->SetActive(false);
}

} // namespace client
