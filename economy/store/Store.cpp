#include "economy/store/Store.h"

#include "economy/store/IAPCelebrationDialog.h"
#include "economy/store/IapManager.h"
#include "economy/store/PriceLabel.h"
#include "economy/store/PurchaseCommand.h"
#include "economy/store/StorePurchaseFlow.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"

namespace client {

namespace json = platform::json;

void RegisterStore(Features& features) {
    game::AddPurchaseCommands(*features.commands);
    features.Manager(ServiceLocator::IapManager);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::IapManager, &IapManager::Update);
    features.At(LifecycleEvent::Resume, ServiceLocator::IapManager, &IapManager::OnResume);
    features.Widget<PriceLabel>();
    for (const char* layout : {IAPCelebrationDialog::Purchase, IAPCelebrationDialog::SubscriberRewards})
        features.Layout<IAPCelebrationDialog>(layout);
    HomeEntries::Get().AddPrompt(HomePrompt::LatePurchase,
                                 [](HomeArrival) { return ServiceLocator::IapManager->CelebrateLatePurchases(); });
}

void SimulateStoreSheets() {
    platform::Devices::Get().bridge.Serve(
        "ProductStore.Buy", [](json::object arguments) -> platform::Task<platform::DeviceResult<json::value>> {
            const ReentrancyGuard guard(IsStoreDialogOpen);
            const std::string price(arguments.at("priceText").as_string());
            const bool isSubscription = arguments.at("periodDays").as_int64() > 0;
            const bool isBought = co_await ConfirmDialog::Display(
                ConfirmDisposition::Positive, Loc::alize(game::Shop, "test_store_header"),
                Loc::alize(game::Shop, isSubscription ? "test_store_body_subscription" : "test_store_body",
                           {{"price", price}}),
                Loc::alize(game::Shop, "test_store_buy"), {}, true);
            co_return json::value(isBought);
        });
}

} // namespace client
