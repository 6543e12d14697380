#include "economy/limited_offers/LTOManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/limited_offers/LTOHUD.h"
#include "economy/limited_offers/ShopItemLTOView.h"
#include "economy/offers/OfferDialog.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/MainLoop.h"
#include "state/ET.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "state/Requirements.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

using namespace std::chrono_literals;
using game::LimitedTimeOfferComponent;

namespace {

constexpr platform::Seconds updateInterval{.5};
constexpr const char* purchaseCooldownTimer = "lto_rest_after_purchase";

void StartIfPossible(int ltoEtid) {
    if (game::CanStartLto(*GameState::Player, ltoEtid, GameTime::Now()))
        WrapErrors(Enqueue(game::CreateStartLTOCommand(ltoEtid)));
}

/// Returns when offers may start automatically again after a purchase.
platform::Time EndOfPurchaseCooldown(platform::Time purchase) {
    return std::max(game::NextLocalMidnight(purchase), purchase + 12h);
}
bool IsPurchaseCooldownActive() {
    const platform::Time now = GameTime::Now();
    const auto end = game::TryGetTimerDateTime(*GameState::Player, purchaseCooldownTimer);
    // Ignores an end that was saved while the clock was wrong.
    return end && now < *end && *end <= EndOfPurchaseCooldown(now);
}

void EndOffer(int ltoEtid) { WrapErrors(Enqueue(game::CreateMarkLTOCompleteCommand(ltoEtid, false))); }

} // namespace

void LTOManager::Init() { GameState::Player->events.On(*this, &LTOManager::OnPurchased); }

void LTOManager::Update() {
    const platform::Seconds now = platform::MainLoop::Get().RealTime();
    if (!GameState::Player || now - lastUpdate < updateInterval) return;
    lastUpdate = now;
    isUnlocked = isUnlocked || Feature::IsUnlocked(game::KnownETs::FeatureLTO);
    if (isUnlocked && !IsPurchaseRunning()) UpdateLTOs(); // an offer must not end while it is being bought
}

void LTOManager::UpdateLTOs() {
    const game::LivePlayer& player = *GameState::Player;
    for (const auto* record : game::GetAllLtos(player)) {
        const int etid = record->entity_template_id();
        const auto& offer = record->components().lto();
        const platform::Time now = GameTime::Now();
        if (game::IsLtoActive(player.record, etid)) {
            if (game::HasLtoExpired(player, etid, now)) {
                EndOffer(etid);
                if (offer.start_lto_on_expire()) StartIfPossible(offer.start_lto_on_expire());
            } else if (!game::CheckVisibleAndUnlocked(game::RequirementsOf(offer), player, now)) {
                EndOffer(etid);
            }
        }
        if (!IsPurchaseCooldownActive() && game::CanAutoStartLto(player, etid, now) && MayOpenPrompt(PromptKind::Offer))
            WrapErrors(Enqueue(game::CreateStartLTOCommand(etid)));
    }
}

void LTOManager::OnPurchased(const game::ConsumablePurchasedModelEvent& event) {
    const game::LivePlayer& player = *GameState::Player;
    if (ET::Find<game::IAPComponent>(event.entity_template_id())->subscription_duration_days() == 0)
        WrapErrors(Enqueue(game::CreateSetTimerCommand(purchaseCooldownTimer, EndOfPurchaseCooldown(GameTime::Now()))));
    const int etid = game::FindLtoSelling(player, event.entity_template_id());
    if (!etid) return;
    const auto& offer = *game::FindComponent<LimitedTimeOfferComponent>(player, etid);
    if (!offer.lto_items().empty()) {
        game::LTOState state = player.record.lto_state().at(etid);
        state.add_purchased_etids(event.entity_template_id());
        WrapErrors(Enqueue(game::CreateMarkLTOEtidPurchasedCommand(etid, event.entity_template_id())));
        const bool sellsOnlyOne = offer.presentation().dialog_path() == LTOBundleDialog::SinglePurchaseLayout;
        // If the offer has more products to sell, it continues.
        if (!sellsOnlyOne && game::GetLtoProduct(offer, state)) return;
    }
    WrapErrors(MarkLtoPurchaseComplete(etid));
}

platform::DetachedTask<void> LTOManager::MarkLtoPurchaseComplete(int etid) {
    co_await Enqueue(game::CreateMarkLTOCompleteCommand(etid, true));
    const int nextLtoEtid = ET::Find<LimitedTimeOfferComponent>(etid)->start_lto_on_purchase();
    if (nextLtoEtid) StartIfPossible(nextLtoEtid);
}

/// Returns the first running offer; 0 for none.
static int FindRunningOffer() {
    if (!ServiceLocator::LTO || !ServiceLocator::LTO->IsEnabled()) return 0;
    const auto running = game::GetActiveLtos(*GameState::Player);
    return running.empty() ? 0 : running[0]->entity_template_id();
}

void RegisterLimitedOffers(Features& features) {
    game::AddLimitedOfferCommands(*features.commands);
    features.Manager(ServiceLocator::LTO);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::LTO, &LTOManager::Update);
    features.Widget<LTOPresentationComponents>();
    for (const char* item : {"UI/Shop/ShopItems/LimitedOffer", "UI/Shop/ShopItems/LimitedOffers"})
        features.Layout<ShopItemLTOView>(item);
    features.Widget<LTOBundleItem>();
    features.Layout<LTOBundleDialog>(LTOBundleDialog::SeveralPurchasesLayout);
    features.Layout<LTOBundleDialog>(LTOBundleDialog::SinglePurchaseLayout);
    features.Layout<LTOHUDButton>("UI/LTO/LTOHUDButton");
    features.Layout<LTOHUDButton>("UI/LTO/LTOHUDButtonWinter");
    HomeEntries::Get().AddEntry<LTOHUD>(HomeShortcut::Offers, "UI/LTO/LTOHUD", [] { return FindRunningOffer() != 0; });
    PlannedPrompts::Get().Add(game::KnownETs::FeatureLTO,
                              {.isAvailable = [](auto&) { return IsStoreLoaded() && FindRunningOffer(); },
                               .show = [] { return OfferDialog::DisplayLto(FindRunningOffer()); },
                               .getRateLimitRecord =
                                   [] {
                                       const int offer = FindRunningOffer();
                                       return ET::Find<game::AdTuningComponent>(offer) ? offer
                                                                                       : game::KnownETs::FeatureLTO;
                                   }});
}

} // namespace client
