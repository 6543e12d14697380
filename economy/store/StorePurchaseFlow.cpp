#include "economy/store/StorePurchaseFlow.h"

#include "analytics/AnalyticsManager.h"
#include "analytics/Stats.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/StringUtils.h"
#include "app/ViewEventBus.h"
#include "economy/store/IapManager.h"
#include "economy/store/PurchaseCommand.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "platform/motion/Tween.h"
#include "services/identity/UserAccount.h"
#include "services/reporting/AdjustManager.h"
#include "services/storage/StorageManager.h"
#include "simulation/LocalSimulationManager.h"
#include "state/ET.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/Purchases.h"
#include "state/PuzzleDates.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingScreen.h"
#include "ui/Loc.h"
#include "ui/Payment.h"

namespace client {

using namespace std::chrono_literals;
using platform::Devices;
using platform::Task;

namespace {

bool isBuying = false;

/// Shows a loading screen while this object exists, but only after 0.3 s. Shows none if the store's own dialog is open
/// by then.
class OrderScreen {
public:
    explicit OrderScreen(const char* titleKey)
        : showTimer(platform::CallAfter(platform::Seconds(.3), [titleKey] {
              if (!IsStoreDialogOpen) WrapErrors(LoadingScreen::Display(Loc::alize(game::Shop, titleKey)));
          })) {}
    OrderScreen(const OrderScreen&) = delete;
    ~OrderScreen() {
        if (showTimer.IsRunning())
            showTimer.Stop();
        else if (LoadingScreen::IsShowing())
            WrapErrors(LoadingScreen::Hide());
    }

private:
    platform::Tween showTimer;
};

struct TransactionStats {
    StatsAction ofProduct, ofSubscription;
};
constexpr TransactionStats initiated{StatsAction::iap_transaction_initiated,
                                     StatsAction::subscription_transaction_initiated},
    completed{StatsAction::iap_transaction_completed, StatsAction::subscription_transaction_completed},
    failed{StatsAction::iap_transaction_failed, StatsAction::subscription_transaction_failed};

void LogTransaction(TransactionStats transaction, const std::string& product, bool isSubscription,
                    StatsProps properties = {}) {
    properties[StatsProp::product_id] = product;
    Stats::Count(isSubscription ? transaction.ofSubscription : transaction.ofProduct, std::move(properties));
}

void ReportSubscriptionBegin(int productEtid) {
    const auto& product = *ET::Find<game::IAPComponent>(productEtid);
    const int freeDays = product.free_promotion_duration_days();
    ServiceLocator::Adjust->LogEvent(freeDays > 0 ? "sub_trial" : "sub_buy");
    ServiceLocator::Analytics->LogSubscriptionBegin(ET::GetName(productEtid), product.msrp_pennies(),
                                                    product.subscription_duration_days(), freeDays);
}

/// Tells the player that the purchase is pending. The store may take days to complete it, or never do so.
Task<PurchaseResult> ShowPurchasePending() {
    co_await AlertDialog::Display(Loc::alize(game::Shop, "order_on_its_way"),
                                  Loc::alize(game::Shop, "order_on_its_way_body"), {}, true);
    co_return PurchaseResult{.IsExplained = true};
}

/// Waits for the store's answer; returns false after 30 s. Time spent in the store's own dialog does not count.
Task<bool> WaitForStore(Task<platform::DeviceResult<platform::StorePurchase>> answer) {
    const auto& loop = platform::MainLoop::Get();
    for (auto waitStart = loop.RealTime(); !answer.IsReady(); co_await platform::NextFrame()) {
        if (IsStoreDialogOpen) waitStart = loop.RealTime();
        if (loop.RealTime() - waitStart > 30s) co_return false;
    }
    co_return true;
}

struct Sale {
    std::int64_t payer = 0; // id of the player who paid; 0 if an older version did not record it
    platform::Time soldOn;
    game::SoldProduct sold;

    std::string ToText() const {
        return fmt::format("{} {} {}", payer, std::int64_t(platform::ToUnixTime(soldOn)),
                           Base64Encode(sold.SerializeAsString()));
    }
};

/// Reads what was sold, as recorded at the time of payment. If nothing was recorded, uses the product's current
/// contents.
Sale ReadSale(const platform::StorePurchase& purchase) {
    std::istringstream note(purchase.note);
    // `Sale::ToText` has written the note, as words separated by spaces. Notes from older versions of the game have
    // fewer words.
    const std::vector<std::string> words(std::istream_iterator<std::string>(note), {});
    const auto numberAt = [&](std::size_t index) {
        return index + 1 < words.size() ? ParseNumber<std::int64_t>(words[index]).value_or(0) : 0;
    };
    Sale sale{numberAt(0), platform::FromUnixTime(numberAt(1))};
    const auto sold = words.empty() ? std::nullopt : Base64Decode(words.back());
    if (sold && !sold->empty() && sale.sold.ParseFromString(*sold)) return sale;
    const int etid = ServiceLocator::IapManager ? ServiceLocator::IapManager->EtidOf(purchase.productId) : 0;
    sale.sold = game::DescribeSale(*GameState::Player, etid, GameTime::Now());
    return sale;
}

/// Whether the current player made the purchase. The player may have had another account id at that time.
bool IsPayersAccount(const Sale& sale) {
    const auto accounts = IdentityFile::Load();
    const auto guest = accounts ? accounts->WithGuestActive() : std::nullopt;
    return game::ToTime(sale.sold.game_begun_on()) == game::ToTime(GameState::Player->record.install_date()) ||
           (guest && guest->ActiveGameAccount(GameConstants::AppId) == sale.payer);
}

/// Whether a purchase by another account stays reserved for that account. Several players may share a store account, so
/// the purchase is reserved for 60 days. It is not reserved if the current player began the game after the purchase.
bool IsReservedForPayer(const Sale& sale) {
    constexpr std::chrono::days gracePeriod(60);
    return game::ToTime(GameState::Player->record.install_date()) < sale.soldOn &&
           !game::IsOver(sale.soldOn + gracePeriod, gracePeriod, GameTime::Now());
}

/// Warns new players whose language is not English that the game uses English words. Returns whether the player wants
/// to continue with the purchase.
Task<bool> ConfirmEnglishWords() {
    constexpr auto flag = "told_words_are_english";
    constexpr int experiencedTurns = 10;
    const auto& preferences = ServiceLocator::Preferences;
    if (!preferences || preferences->IsEnglishPlayer() || game::CheckFlag(*GameState::Player, flag) ||
        GameState::Player->record.turns_completed() >= experiencedTurns)
        co_return true;
    const bool isConfirmed = co_await ConfirmDialog::Display(
        ConfirmDisposition::Positive, Loc::alize(game::Shop, "words_are_english"),
        Loc::alize(game::Shop, "words_are_english_purchase"), Loc::alize("buy_button_text"), {}, true);
    if (isConfirmed) co_await Enqueue(game::CreateSetFlagCommand(flag, 1));
    co_return isConfirmed;
}

} // namespace

bool IsPurchaseRunning() { return isBuying; }

void OnLatePurchase(platform::Object& offer, std::function<void(int productEtid)> callback) {
    GameState::Player->events.On<game::ConsumablePurchasedModelEvent>(
        offer, [callback = std::move(callback)](const auto& event) {
            if (!IsPurchaseRunning()) callback(event.entity_template_id());
        });
}

bool IsStoreLoaded() { return ServiceLocator::IapManager && ServiceLocator::IapManager->IsLoaded(); }

Task<void> ShowStoreUnavailable() {
    co_await AlertDialog::DisplayFailure(Loc::alize(game::General, "iap_not_available_android_header"),
                                         Loc::alize(game::General, "iap_not_available_android_body"), {}, true);
    // Loads the catalogue again, so that the next attempt may succeed.
    if (const auto& store = ServiceLocator::IapManager; store && !store->IsLoaded()) store->Init();
}

Task<PurchaseResult> PurchaseProduct(int productEtid, std::string source) {
    const PaymentScope paymentScope;
    if (!paymentScope) co_return PurchaseResult();
    const ReentrancyGuard guard(isBuying);
    const auto* catalogueProduct = IsStoreLoaded() ? ServiceLocator::IapManager->Find(productEtid) : nullptr;
    if (!catalogueProduct) {
        Stats::Count(StatsAction::shop_iap_not_loaded, {{StatsProp::item_id, ET::GetName(productEtid)}});
        co_await ShowStoreUnavailable();
        co_return PurchaseResult{.IsExplained = true};
    }
    const platform::StoreProduct product = *catalogueProduct; // a copy, since the catalogue may be reloaded meanwhile
    if (ServiceLocator::IapManager->IsPurchasePending(product)) co_return co_await ShowPurchasePending();
    // Records what the product contains now. The player gets these contents, even if the product changes before the
    // payment is complete.
    const Sale sale{GameState::Player->record.id(), GameTime::Now(),
                    game::DescribeSale(*GameState::Player, productEtid, GameTime::Now())};
    if (!co_await ConfirmEnglishWords()) co_return PurchaseResult();
    const bool isSubscription = product.periodDays > 0;
    std::optional<OrderScreen> screen(std::in_place, isSubscription ? "activating_subscription" : "processing_order");
    if (co_await DetectOtherDevice()) co_return PurchaseResult{.IsExplained = true};
    logger.Info("Buying {} from {}", product.id, source);
    LogTransaction(initiated, product.id, isSubscription, {{StatsProp::source, source}});
    const auto answer = Devices::Get().products.Buy(product, sale.ToText());
    const bool isAnswered = co_await WaitForStore(answer);
    screen.reset();
    if (!isAnswered) {
        WrapErrors(ServiceLocator::IapManager->AwaitLateAnswer(product.id, answer));
        co_return co_await ShowPurchasePending();
    }
    const auto& purchase = answer.Result();
    if (!purchase) {
        logger.Info("Not bought: {}", purchase.error().message);
        if (purchase.error().code == platform::ProductStore::pending) co_return co_await ShowPurchasePending();
        const bool isCancelled = purchase.error().code == platform::ProductStore::cancelled;
        LogTransaction(failed, product.id, isSubscription,
                       {{StatsProp::source, source},
                        {StatsProp::cancelled, isCancelled},
                        {StatsProp::error, purchase.error().code},
                        {StatsProp::message, purchase.error().message}});
        if (!isCancelled) co_await ShowStoreUnavailable();
        co_return PurchaseResult{.IsExplained = !isCancelled};
    }
    co_return co_await ApplyPurchase(*purchase);
}

Task<PurchaseResult> PurchaseSubscription(int productEtid, std::string source) {
    const bool isSignUp = !game::IsSubscriptionActive();
    PurchaseResult bought = co_await PurchaseProduct(productEtid, std::move(source));
    if (bought && isSignUp) ReportSubscriptionBegin(productEtid);
    co_return bought;
}

Task<PurchaseResult> ApplyPurchase(platform::StorePurchase purchase) {
    const Sale sale = ReadSale(purchase);
    const game::SoldProduct& sold = sale.sold;
    if (!sold.product_etid()) {
        logger.Error("The store has sold an unknown product: {}", purchase.productId);
        Stats::Count(StatsAction::iap_transaction_failed_no_mapping, {{StatsProp::product_id, purchase.productId}});
        co_return PurchaseResult();
    }
    const auto command = game::CreateApplyTrustedPurchaseCommand(sold, purchase.transactionId);
    const auto local = std::dynamic_pointer_cast<LocalSimulationManager>(ServiceLocator::SimulationManager);
    if (sale.payer && sale.payer != GameState::Player->record.id()) {
        const bool isPayerOnDevice = local && local->HasSaveOf(sale.payer), isPayersAccount = IsPayersAccount(sale);
        // Another player has paid. If the purchase has to wait for that player, it stays unfinished in the store. The
        // store reports it again when that player starts the game.
        if (!isPayersAccount && (isPayerOnDevice || IsReservedForPayer(sale))) co_return PurchaseResult();
        if (isPayerOnDevice && !local->StoreGainFor(sale.payer, command)) co_return PurchaseResult();
    }
    const auto result = co_await Enqueue(command);
    // If saving fails, the purchase stays unfinished in the store and is granted at the next start.
    if (!result.successful() || !co_await WhenSaved()) co_return PurchaseResult();
    Devices::Get().products.Finish(purchase);
    const auto* product = ET::Find<game::IAPComponent>(sold.product_etid()); // null if it no longer exists
    const bool isSubscription = product && product->subscription_duration_days() > 0;
    LogTransaction(completed, purchase.productId, isSubscription);

    game::IAPPurchaseViewEvent event;
    event.set_is_subscription(isSubscription);
    RaiseViewEvent(std::move(event));
    const auto& grants = result.generic_grants_command_result().grants();
    co_return PurchaseResult{.IsBought = true, .Grants = {grants.begin(), grants.end()}};
}

} // namespace client
