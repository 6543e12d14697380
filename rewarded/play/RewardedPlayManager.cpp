#include "rewarded/play/RewardedPlayManager.h"

#include "analytics/AnalyticsManager.h"
#include "app/ExperimentNames.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/net/ImageCache.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "rewarded/offers/RewardedCelebrations.h"
#include "rewarded/play/RewardedCommands.h"
#include "rewarded/progressive_ltv/ProgressiveLtv.h"
#include "services/identity/UserAccountManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RequirementValues.h"
#include "ui/Features.h"

namespace client {

using game::KnownETs::FeatureRewardedApp;
using platform::Task;

namespace {

ServiceCaller Caller() {
    const auto& accounts = ServiceLocator::UserAccountManager;
    return accounts ? accounts->Caller() : ServiceCaller();
}

bool IsInExperiment() { return GameState::Player && GetExperimentVariant(game::ExperimentNames::RewardedApp); }

bool IsCelebrated(std::int64_t offer) {
    return GameState::Player->record.rewarded_offers_celebrated().contains(std::int32_t(offer));
}

/// Returns the name of the flag for a completed offer. The flag stays set until the service has confirmed the offer and
/// the player has seen the payment.
std::string EarnedFlag(std::int64_t offer) { return fmt::format("rewarded_offer_earned_{}", offer); }
bool IsEarned(const game::RewardedAppOfferData& offer) {
    return game::CheckFlag(*GameState::Player, EarnedFlag(offer.offer_id()));
}

bool IsVisible(const game::RequirementSet& requirements) {
    return bool(game::CheckRequirements(requirements.visible(), *GameState::Player, GameTime::Now()));
}

} // namespace

// --- Requests

Task<std::optional<json::object>> RewardedPlayManager::SendRequest(RewardedAction action, json::object members) {
    auto response = co_await SendRewardedRequest(action, Caller(), std::move(members));
    if (!response || !ApplyResponse(*response, action.containsOffers)) co_return std::nullopt;
    co_return response;
}

bool RewardedPlayManager::ApplyResponse(const json::object& response, bool hasOffers) {
    // The account ("Me") refers to offers by their ids. So if the offers in the response are invalid, ignores the
    // account too.
    if (hasOffers && !ReadOffers(response)) return false;
    me = RewardedUser::Parse(response.at("Me").as_object());
    if (ServiceLocator::Analytics)
        ServiceLocator::Analytics->LogRewardedExperiments({me->Variants.begin(), me->Variants.end()});
    changed();
    return true;
}

bool RewardedPlayManager::ReadOffers(const json::object& response) {
    const auto* apps = SafeGetList(response, "AllApps");
    const auto* rawConfig = SafeGetDict(response, "Config");
    auto newConfig = rawConfig ? RewardedPlayConfig::Parse(*rawConfig) : std::nullopt;
    if (!apps || !newConfig) {
        logger.Error("Failed to parse the offers: {} members", response.size());
        return false;
    }
    catalog = ParseRewardedCatalog(*apps, GameState::Player.get());
    config = *std::move(newConfig);
    if (!config.UseCustomProductIcons)
        for (const GiftCard& card : config.Cards)
            // Loads the card's logo in advance.
            if (!card.LogoUrl.empty()) WrapErrors(ServiceLocator::ImageCache->LoadImage(card.LogoUrl));
    return true;
}

Task<bool> RewardedPlayManager::Init() {
    const std::string country = GameState::GeoIp ? GameState::GeoIp->country() : "Unknown";
    co_return (co_await SendRequest(RewardedActions::Init, InitMembers(Caller(), country))).has_value();
}

Task<bool> RewardedPlayManager::RefreshData() {
    co_return (co_await SendRequest(RewardedActions::Refresh, {})).has_value();
}

Task<bool> RewardedPlayManager::TrackNewlyVisibleOffers(std::vector<std::int64_t> offers) {
    const json::array ids(offers.begin(), offers.end());
    co_return (co_await SendRequest(RewardedActions::MarkOffersExtended, {{"Offers", ids}})).has_value();
}

Task<bool> RewardedPlayManager::CollectOffer(std::int64_t offer, std::int64_t app) {
    co_return (co_await SendRequest(RewardedActions::CollectOffer, {{"OfferId", offer}, {"RewardedAppId", app}}))
        .has_value();
}

Task<std::optional<int>> RewardedPlayManager::Cashout() {
    const auto response = co_await SendRequest(RewardedActions::Cashout, {});
    if (!response) co_return std::nullopt;
    co_return SafeGetInt(*response, "USDPenniesGenerated");
}

Task<std::optional<RewardedPlayManager::Withdrawal>>
RewardedPlayManager::Withdraw(std::string email, std::string fullName, std::string campaignId, std::string productId) {
    const auto response = co_await SendRequest(
        RewardedActions::Withdraw,
        {{"Email", email}, {"FullName", fullName}, {"CampaignId", campaignId}, {"ProductId", productId}});
    if (!response) co_return std::nullopt;
    co_return Withdrawal{SafeGetBool(*response, "RequiresApproval"), SafeGetString(*response, "OrderId", "unknown")};
}

Task<std::optional<std::string>> RewardedPlayManager::DevAction(std::string action, json::object members) {
    json::object all{{"DevAction", std::move(action)}};
    for (auto& [name, value] : members) all[name] = std::move(value);
    const auto response = co_await SendRequest(RewardedActions::DevAdmin, std::move(all));
    if (!response) co_return std::nullopt;
    co_return SafeGetString(*response, "ResponseString");
}

// --- Offers

const game::RewardedAppComponent* RewardedPlayManager::Content() {
    return GameState::Player ? ET::Find<game::RewardedAppComponent>(FeatureRewardedApp) : nullptr;
}

int RewardedPlayManager::MinCashout() {
    const auto* content = Content();
    return content ? content->min_cashout_usd_pennies() : 0;
}

std::vector<RewardedOffer> RewardedPlayManager::VisibleOffers() const {
    std::vector<RewardedOffer> visible;
    for (const RewardedApp& app : catalog)
        if (IsVisible(app.Requirements))
            for (const RewardedOffer& offer : app.Offers)
                if (!offer.IsHidden && IsVisible(offer.Requirements)) visible.push_back(offer);
    return visible;
}

void RewardedPlayManager::ClickOnRewardedApp(std::int64_t id) const {
    const auto app = std::ranges::find(catalog, id, &RewardedApp::Id);
    if (app == catalog.end()) return logger.Error("There is no app {}", id);
    platform::Devices::Get().systemServices.OpenUrl(
        fmt::format("{}?label={}_{}", app->AndroidClickUrl, GameConstants::AppId, GameState::Player->record.id()));
}

const RewardedOffer* RewardedPlayManager::FindOfferOfThisGame(std::int64_t id) const {
    for (const RewardedApp& app : catalog)
        if (app.TarnwickAppId == GameConstants::AppId)
            for (const RewardedOffer& offer : app.Offers)
                if (offer.Id == id) return &offer;
    return nullptr;
}

bool RewardedPlayManager::CanComplete(std::int64_t id) const {
    if (!me || !Feature::IsUnlocked(FeatureRewardedApp) || me->GetExperimentVariant(RewardedExperiments::LtvPayouts))
        return false;
    const RewardedOffer* offer = FindOfferOfThisGame(id);
    return offer && !offer->IsHidden && !IsCelebrated(id) && IsVisible(offer->Requirements) &&
           !me->HasCompleted(offer->AppId, id);
}

Task<bool> RewardedPlayManager::ForceCompleteAndCelebrateOffer(std::int64_t id, std::optional<BarReward> bar) {
    if (!CanComplete(id)) co_return false;
    RewardedOffer offer = *FindOfferOfThisGame(id); // a copy, since an answer of the service may replace the offers
    const std::int64_t now =
        std::chrono::duration_cast<std::chrono::seconds>(GameTime::Now() - platform::UnixEpoch).count();
    if (!co_await SendRequest(RewardedActions::DirectCompleteOffer,
                              DirectCompleteMembers(GameState::Player->record.id(), id, now)))
        co_return false;
    if (bar)
        co_await RewardedProgressiveLtvRewardDialog::Display(bar->Pennies, bar->NextPennies);
    else
        co_await Celebrate(std::move(offer));
    co_return true;
}

Task<void> RewardedPlayManager::Celebrate(RewardedOffer offer) {
    const std::int64_t id = offer.Id;
    co_await RewardedAppOfferCelebrateDialog::Display(std::move(offer));
    co_await EnqueueTogether({game::CreateRewardedAppOfferCelebratedCommand(std::int32_t(id)),
                              game::CreateSetFlagCommand(EarnedFlag(id), 0)});
}

Task<void> RewardedPlayManager::TryCelebrateLevelUp(int level) {
    return MarkEarnedAndCelebrate(
        [level](const game::RewardedAppOfferData& offer) {
            return offer.has_type_level_up() && offer.type_level_up().level() == level;
        },
        1);
}

Task<void> RewardedPlayManager::TryCelebrateIap(int pennies) {
    return MarkEarnedAndCelebrate([pennies](const game::RewardedAppOfferData& offer) {
        return offer.has_type_iap() && offer.type_iap().min_value_pennies() <= pennies;
    });
}

Task<void> RewardedPlayManager::MarkEarnedAndCelebrate(std::function<bool(const game::RewardedAppOfferData&)> isMatch,
                                                       int maxOffers) {
    if (!IsInExperiment() || !Content() || game::IsProgressiveLtv(*GameState::Player, GameTime::Now())) co_return;
    std::vector<game::PlayerCommand> earned;
    for (const game::RewardedAppOfferData& offer : Content()->offers())
        if (int(earned.size()) < maxOffers && isMatch(offer) && !IsCelebrated(offer.offer_id()))
            earned.push_back(game::CreateSetFlagCommand(EarnedFlag(offer.offer_id()), 1));
    if (earned.empty()) co_return;
    co_await EnqueueTogether(std::move(earned));
    co_await CelebrateEarnedOffers();
}

int RewardedPlayManager::CountEarnedOffers() {
    return Content() ? int(std::ranges::count_if(Content()->offers(), &IsEarned)) : 0;
}

Task<bool> RewardedPlayManager::CelebrateEarnedOffers() {
    const ReentrancyGuard guard(isCelebrating);
    if (!guard || ApiHost().empty() || (!me && !co_await Init())) co_return false;
    bool wasShown = false;
    for (const game::RewardedAppOfferData& offerData : Content()->offers()) {
        const std::int64_t id = offerData.offer_id();
        if (!IsEarned(offerData)) continue;
        const RewardedOffer* offer = FindOfferOfThisGame(id);
        if (CanComplete(id)) {
            // If the service is unreachable, the offer stays marked as earned, and the next call tries again.
            wasShown |= co_await ForceCompleteAndCelebrateOffer(id);
        } else if (offer && me->HasCompleted(offer->AppId, id) && !IsCelebrated(id)) {
            // The service has paid, but its answer was lost, so the player has not seen the payment yet.
            co_await Celebrate(*offer);
            wasShown = true;
        } else {
            // The offer is no longer available, or the player has already seen its payment. Clears the flag that marks
            // it as earned.
            co_await Enqueue(game::CreateSetFlagCommand(EarnedFlag(id), 0));
        }
    }
    co_return wasShown;
}

Task<void> RewardedPlayManager::FlushRewardedProgressiveQueuedEvents() {
    const auto& queued = GameState::Player->record.rewarded_progressive_queued_events();
    for (int i = 0; i < queued.size(); ++i) { // uses an index, since events may be added during the loop
        const game::ModelEvent event = queued[i];
        if (event.has_rewarded_progressive_ltv_incremented()) {
            co_await RewardedProgressiveLtvNotificationDialog::Display(event.rewarded_progressive_ltv_incremented());
        } else if (event.has_rewarded_progressive_ltv_completed()) {
            const auto& completedBar = event.rewarded_progressive_ltv_completed();
            const RewardedOffer* offer = FindOfferOfThisGame(completedBar.offer_completed());
            // After the last progress bar, the same bar starts again. Its offer can be paid only once, so the
            // repetitions are skipped.
            if (offer && me && me->HasCompleted(offer->AppId, offer->Id)) continue;
            if (!co_await ForceCompleteAndCelebrateOffer(
                    completedBar.offer_completed(),
                    BarReward{completedBar.reward_usd_pennies(), completedBar.next_reward_usd_pennies()}))
                co_return; // the request has failed: keeps the queued events, so that the next call tries again
        }
    }
    co_await Enqueue(game::CreateRewardedIncrementProgressiveLtvCommand(true));
}

// --- Hooks into the game

namespace {

const RewardedUser* User() { return ServiceLocator::RewardedPlay ? ServiceLocator::RewardedPlay->Me() : nullptr; }

/// Registers the player with the rewards service for the first time, and records that this has succeeded. The start of
/// the game does not wait for it.
Task<void> InitAndFlag(std::shared_ptr<RewardedPlayManager> manager) {
    if (co_await manager->Init()) co_await Enqueue(game::CreateRewardedAppInitCommand());
}

} // namespace

Task<void> StartRewardedPlay() {
    const auto manager = std::make_shared<RewardedPlayManager>();
    ServiceLocator::RewardedPlay = manager;
    if (!IsInExperiment()) co_return;
    GameState::Player->events.On<game::ConsumablePurchasedModelEvent>(
        *manager, [manager = platform::Ref(*manager)](const auto& bought) {
            const auto* product = ET::Find<game::IAPComponent>(bought.entity_template_id());
            if (manager && product) WrapErrors(manager->TryCelebrateIap(product->msrp_pennies()));
        });
    if (ApiHost().empty()) co_return;
    if (GameState::Player->record.rewarded_user_ever_init())
        co_await manager->Init();
    else
        WrapErrors(InitAndFlag(manager));
}

void AddRewardedPlayProperties(const std::function<void(StatsUserProp, json::value)>& set) {
    const RewardedUser* me = User();
    if (!me || !GameState::Player || !Feature::IsUnlocked(FeatureRewardedApp)) return;
    std::size_t completed = 0;
    for (const auto& [app, progress] : me->ProgressionByApp) completed += progress.Completed.size();
    set(StatsUserProp::gp_cash, me->Pennies);
    set(StatsUserProp::gp_cash_claimed, me->PaidOutPennies);
    set(StatsUserProp::gp_milestone_completed, completed);
}

void RegisterRewardedPlay(Features& features) {
    game::AddRewardedPlayCommands(*features.commands);
    game::AddProgressiveLtvCommands(*features.commands);
    game::RegisterRequirement(game::RewardedUserRequirement,
                              [](const auto&, const auto&, auto) { return int(!!User()); });
    game::RegisterRequirement(game::RewardedExperimentVariantRequirement,
                              [](const auto&, const game::Requirement& requirement, auto) {
                                  return User() ? User()->GetExperimentVariant(requirement.check_subject()) : 0;
                              });
    game::FeatureHooks::CelebrateLevelUp = [](int level) {
        if (ServiceLocator::RewardedPlay) WrapErrors(ServiceLocator::RewardedPlay->TryCelebrateLevelUp(level));
    };
}

} // namespace client
