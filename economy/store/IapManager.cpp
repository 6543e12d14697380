#include "economy/store/IapManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "simulation/LocalSimulationManager.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Devices;
using platform::StoreProduct;
using platform::Task;

namespace {

StoreProduct Describe(const game::EntityTemplate& record) {
    const auto& iap = record.components().iap();
    const auto binding = iap.native_bindings().find("android");
    return {.id = binding == iap.native_bindings().end() ? ET::GetName(record) : binding->second,
            .price = iap.msrp_pennies() / 100.,
            .periodDays = iap.subscription_duration_days()};
}

} // namespace

void IapManager::Init() {
    if (const auto local = std::dynamic_pointer_cast<LocalSimulationManager>(ServiceLocator::SimulationManager))
        local->OnStoredGainApplied = [self = platform::Ref(*this)](const game::PlayerCommandResult& given) {
            const auto& grants = given.generic_grants_command_result().grants();
            if (self) self->lateRewards.insert(self->lateRewards.end(), grants.begin(), grants.end());
        };
    WrapErrors(Load());
}

Task<void> IapManager::Load() {
    Devices::Get().products.clock = &GameTime::Now;
    std::vector<StoreProduct> requested;
    for (const auto* record : GameState::Player->Templates().GetEntityTemplatesByTag(game::IAP, false))
        if (record->components().has_iap()) {
            requested.push_back(Describe(*record));
            etids[requested.back().id] = record->entity_template_id();
        }
    const auto catalogue = co_await Devices::Get().products.LoadCatalogue(std::move(requested));
    if (!catalogue) {
        logger.Warn("The store has no catalogue: {}", catalogue.error().message);
        co_return;
    }
    products.clear();
    for (const StoreProduct& product : *catalogue)
        if (const auto etid = etids.find(product.id); etid != etids.end()) products[etid->second] = product;
    isLoaded = true;
    co_await CompleteUnfinishedPurchases();
}

void IapManager::OnResume() {
    if (!GameState::Player) return;
    WrapErrors(isLoaded ? CompleteUnfinishedPurchases() : Load());
}

Task<void> IapManager::CompleteUnfinishedPurchases() {
    mayHaveUnfinishedPurchases = true; // stays set after an early return below, so that Update tries again
    const ReentrancyGuard guard(isCompletingPurchases);
    if (!guard || !isLoaded || IsPurchaseRunning()) co_return;
    mayHaveUnfinishedPurchases = false;
    for (const auto& purchase : Devices::Get().products.UnfinishedPurchases()) {
        const PurchaseResult result = co_await ApplyPurchase(purchase);
        lateRewards.insert(lateRewards.end(), result.Grants.begin(), result.Grants.end());
    }
}

bool IapManager::IsPurchasePending(const StoreProduct& product) const {
    const bool isSubscription = product.periodDays > 0;
    return std::ranges::any_of(products | std::views::values, [&](const StoreProduct& other) {
        return (other.id == product.id || (isSubscription && other.periodDays > 0)) &&
               (pendingPurchases.contains(other.id) || Devices::Get().products.IsPending(other.id));
    });
}

Task<void> IapManager::AwaitLateAnswer(std::string storeId,
                                       Task<platform::DeviceResult<platform::StorePurchase>> answer) {
    pendingPurchases.insert(storeId);
    co_await answer;
    pendingPurchases.erase(storeId);
    co_await CompleteUnfinishedPurchases();
}

void IapManager::Update() {
    if (isLoaded && mayHaveUnfinishedPurchases && !IsPurchaseRunning()) WrapErrors(CompleteUnfinishedPurchases());
    if (!lateRewards.empty()) HomeEntries::Get().promptBecameDue();
}

Task<bool> IapManager::CelebrateLatePurchases() {
    if (lateRewards.empty()) co_return false;
    co_await IAPCelebrationDialog::Display(std::exchange(lateRewards, {}));
    co_return true;
}

const StoreProduct* IapManager::Find(int productEtid) const {
    const auto found = products.find(productEtid);
    return found == products.end() ? nullptr : &found->second;
}

int IapManager::EtidOf(const std::string& storeId) const {
    const auto found = etids.find(storeId);
    return found == etids.end() ? 0 : found->second;
}

std::string IapManager::PriceText(int productEtid) const {
    const StoreProduct* product = Find(productEtid);
    return product ? product->priceText : Loc::alize(game::General, "buy_button_text");
}

} // namespace client
