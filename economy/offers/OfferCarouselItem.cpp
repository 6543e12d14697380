#include "economy/offers/OfferCarouselItem.h"

#include "app/GameState.h"
#include "content/KnownETs.h"
#include "economy/offers/OfferDialog.h"
#include "economy/subscriptions/Subscriptions.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/PlayerStats.h"
#include "state/Purchases.h"
#include "state/StarterBundle.h"
#include "ui/places/HomeEntries.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

int ProductOf(OfferCard card) {
    switch (card) {
    case OfferCard::StarterBundle: return game::KnownETs::IapStarterBundleControl;
    case OfferCard::BasicBundle: return game::KnownETs::BasicMixedBundle;
    case OfferCard::Subscription: return 0;
    }
    return 0;
}

} // namespace

std::optional<OfferCard> CurrentOfferCard() {
    if (!GameState::Player || GetExperimentVariant(ExperimentNames::IapOfferInCarousel) < 1) return {};
    const game::Player& player = GameState::Player->record;
    if (game::CountStartedMatches(player) <= game::Newcomer::MatchesWithoutOffers) return {};
    if (!game::IsSubscriber(player) && player.session_count() % 2 == 0) return OfferCard::Subscription;
    return game::HasPurchasedStarterBundle(player) ? OfferCard::BasicBundle : OfferCard::StarterBundle;
}

void OfferCarouselItem::Describe(platform::Description& d) {
    using Item = OfferCarouselItem;
    d.Bind<&Item::offer, &Item::DiscountAmount, &Item::discount, &Item::OnClicked>();
}

void OfferCarouselItem::OnFirstFrame() {
    HomeEntries::Get().changed.Add(*this, &OfferCarouselItem::Render);
    Render();
}

void OfferCarouselItem::Render() {
    const auto card = CurrentOfferCard();
    if (!card) return;
    offer->SetState(*card == OfferCard::Subscription    ? "subscription"
                    : *card == OfferCard::StarterBundle ? "starter"
                                                        : "basic");
    const int etid = ProductOf(*card);
    const auto* product = etid ? ET::Find<game::IAPComponent>(etid) : nullptr;
    const int percent = product ? product->display_discount_percentage() : 0;
    discount->SetActive(percent > 0);
    SafeSetText(DiscountAmount, game::IAPLocalizationSheet, "lto_percent_off", {{"percent", std::to_string(percent)}});
}

platform::Task<void> OfferCarouselItem::Open() {
    const auto card = CurrentOfferCard();
    if (card == OfferCard::Subscription)
        co_await SubscribeAtHome();
    else if (card)
        co_await OfferDialog::Display(ProductOf(*card),
                                      *card == OfferCard::StarterBundle ? Offers::WelcomeBundle : Offers::BasicBundle,
                                      "LobbyCarousel");
}

void StarterBundleButton::Describe(platform::Description& d) {
    d.Bind<&StarterBundleButton::discountLabel, &StarterBundleButton::OnClicked>();
}

void StarterBundleButton::OnEnabled() {
    if (GameState::Player)
        SafeSetText(discountLabel, game::IAPLocalizationSheet, "lto_percent_off",
                    {{"percent", std::to_string(game::GetStarterBundleDiscountAmount(*GameState::Player))}});
}

void StarterBundleButton::OnClicked() { WrapErrors(DisplayStarterBundle()); }

} // namespace client
