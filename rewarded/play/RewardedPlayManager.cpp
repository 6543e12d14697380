#include "rewarded/play/RewardedPlayManager.h"

#include "app/ExperimentNames.h"
#include "app/GameConstants.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "rewarded/offers/RewardedCelebrations.h"
#include "rewarded/play/RewardedCommands.h"
#include "rewarded/progressive_ltv/ProgressiveLtv.h"
#include "services/identity/UserAccountManager.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "state/RequirementValues.h"
#include "ui/Features.h"

namespace client {

using game::KnownETs::FeatureRewardedApp;
using platform::Task;

namespace {

const platform::Log logger("client.RewardedPlayManager");

ServiceCaller Caller() {
    const auto& accounts = ServiceLocator::UserAccountManager;
    return accounts ? accounts->Caller() : ServiceCaller();
}

bool IsVisible(const game::RequirementSet& requirements) {
    return bool(game::CheckRequirements(requirements.visible(), *GameState::Player, GameTime::Now()));
}

} // namespace

// --- Asking the service

Task<std::optional<json::object>> RewardedPlayManager::Ask(RewardedAction action, json::object members) {
    auto answer = co_await AskRewarded(action, Caller(), std::move(members));
    if (!answer || !Take(*answer, action.tellsOffers)) co_return std::nullopt;
    co_return answer;
}

bool RewardedPlayManager::Take(const json::object& answer, bool hasOffers) {
    // Half an answer would show a balance beside offers that do not belong to it.
    if (hasOffers && !TakeOffers(answer)) return false;
    me = RewardedUser::Parse(answer.at("Me").as_object());
    changed();
    return true;
}

bool RewardedPlayManager::TakeOffers(const json::object& answer) {
    const auto* apps = SafeGetList(answer, "AllApps");
    const auto* told = SafeGetDict(answer, "Config");
    auto read = told ? RewardedPlayConfig::Parse(*told) : std::nullopt;
    if (!apps || !read) {
        logger.Error("The offers cannot be read: {} members", answer.size());
        return false;
    }
    catalog = ParseRewardedCatalog(*apps, GameState::Player.get());
    config = *std::move(read);
    return true;
}

Task<bool> RewardedPlayManager::Init() {
    const std::string country = GameState::GeoIp ? GameState::GeoIp->country() : "Unknown";
    co_return (co_await Ask(RewardedActions::Init, InitMembers(Caller(), country))).has_value();
}

Task<bool> RewardedPlayManager::RefreshData() { co_return (co_await Ask(RewardedActions::Refresh, {})).has_value(); }

Task<bool> RewardedPlayManager::TrackNewlyVisibleOffers(std::vector<std::int64_t> offers) {
    const json::array ids(offers.begin(), offers.end());
    co_return (co_await Ask(RewardedActions::MarkOffersExtended, {{"Offers", ids}})).has_value();
}

Task<bool> RewardedPlayManager::CollectOffer(std::int64_t offer, std::int64_t app) {
    co_return (co_await Ask(RewardedActions::CollectOffer, {{"OfferId", offer}, {"RewardedAppId", app}})).has_value();
}

Task<std::optional<int>> RewardedPlayManager::Cashout() {
    const auto answer = co_await Ask(RewardedActions::Cashout, {});
    if (!answer) co_return std::nullopt;
    co_return SafeGetInt(*answer, "USDPenniesGenerated");
}

Task<std::optional<RewardedPlayManager::Withdrawal>>
RewardedPlayManager::Withdraw(std::string email, std::string fullName, std::string campaignId, std::string productId) {
    const auto answer =
        co_await Ask(RewardedActions::Withdraw,
                     {{"Email", email}, {"FullName", fullName}, {"CampaignId", campaignId}, {"ProductId", productId}});
    if (!answer) co_return std::nullopt;
    co_return Withdrawal{SafeGetBool(*answer, "RequiresApproval"), SafeGetString(*answer, "OrderId", "unknown")};
}

Task<std::optional<std::string>> RewardedPlayManager::DevAction(std::string action, json::object members) {
    json::object all{{"DevAction", std::move(action)}};
    for (auto& [name, value] : members) all[name] = std::move(value);
    const auto answer = co_await Ask(RewardedActions::DevAdmin, std::move(all));
    if (!answer) co_return std::nullopt;
    co_return SafeGetString(*answer, "ResponseString");
}

// --- What is on offer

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

const RewardedOffer* RewardedPlayManager::FindOwnOffer(std::int64_t id) const {
    for (const RewardedApp& app : catalog)
        if (app.TarnwickAppId == GameConstants::AppId)
            for (const RewardedOffer& offer : app.Offers)
                if (offer.Id == id) return &offer;
    return nullptr;
}

bool RewardedPlayManager::CanComplete(std::int64_t id) const {
    if (!me || !Feature::IsUnlocked(FeatureRewardedApp) || me->GetExperimentVariant(RewardedExperiments::LtvPayouts))
        return false;
    const RewardedOffer* offer = FindOwnOffer(id);
    return offer && !offer->IsHidden &&
           !GameState::Player->record.rewarded_offers_celebrated().contains(std::int32_t(id)) &&
           IsVisible(offer->Requirements) && !me->HasCompleted(offer->AppId, id);
}

Task<bool> RewardedPlayManager::ForceCompleteAndCelebrateOffer(std::int64_t id, std::optional<BarReward> bar) {
    if (!CanComplete(id)) co_return false;
    const RewardedOffer offer = *FindOwnOffer(id); // the catalogue may be another one by then
    const std::int64_t now =
        std::chrono::duration_cast<std::chrono::seconds>(GameTime::Now() - platform::UnixEpoch).count();
    if (!co_await Ask(RewardedActions::DirectCompleteOffer,
                      DirectCompleteMembers(GameState::Player->record.id(), id, now)))
        co_return false;
    if (bar) {
        co_await RewardedProgressiveLtvRewardDialog::Display(bar->Pennies, bar->NextPennies);
    } else {
        co_await RewardedAppOfferCelebrateDialog::Display(offer);
        co_await Enqueue(game::CreateRewardedAppOfferCelebratedCommand(std::int32_t(id)));
    }
    co_return true;
}

Task<void> RewardedPlayManager::TryCelebrateLevelUp(int level) {
    const auto* content = Content();
    if (!me || !content || game::IsProgressiveLtv(*GameState::Player, GameTime::Now())) co_return;
    const auto& offers = content->offers();
    const auto offer = std::ranges::find_if(offers, [level](const game::RewardedAppOfferData& each) {
        return each.has_type_level_up() && each.type_level_up().level() == level;
    });
    if (offer != offers.end()) co_await ForceCompleteAndCelebrateOffer(offer->offer_id());
}

Task<void> RewardedPlayManager::TryCelebrateIap(int pennies) {
    const auto* content = Content();
    if (!me || !content || game::IsProgressiveLtv(*GameState::Player, GameTime::Now())) co_return;
    for (const game::RewardedAppOfferData& offer : content->offers())
        if (offer.has_type_iap() && offer.type_iap().min_value_pennies() <= pennies)
            co_await ForceCompleteAndCelebrateOffer(offer.offer_id());
}

Task<void> RewardedPlayManager::FlushRewardedProgressiveQueuedEvents() {
    const auto& queued = GameState::Player->record.rewarded_progressive_queued_events();
    for (int i = 0; i < queued.size(); ++i) { // more may come meanwhile
        const game::ModelEvent event = queued[i];
        if (event.has_rewarded_progressive_ltv_incremented()) {
            co_await RewardedProgressiveLtvNotificationDialog::Display(event.rewarded_progressive_ltv_incremented());
        } else if (event.has_rewarded_progressive_ltv_completed()) {
            const auto& full = event.rewarded_progressive_ltv_completed();
            if (!co_await ForceCompleteAndCelebrateOffer(
                    full.offer_completed(), BarReward{full.reward_usd_pennies(), full.next_reward_usd_pennies()}))
                co_return; // the queue stays for another time
        }
    }
    co_await Enqueue(game::CreateRewardedIncrementProgressiveLtvCommand(true));
}

// --- The game's side

namespace {

const RewardedUser* User() { return ServiceLocator::RewardedPlay ? ServiceLocator::RewardedPlay->Me() : nullptr; }

/// Whoever was let in before is waited for, so that home knows his balance.
Task<void> InitAndFlag(std::shared_ptr<RewardedPlayManager> manager) {
    if (co_await manager->Init()) co_await Enqueue(game::CreateRewardedAppInitCommand());
}

} // namespace

Task<void> BeginRewardedPlay() {
    const auto manager = std::make_shared<RewardedPlayManager>();
    ServiceLocator::RewardedPlay = manager;
    if (!GameState::Player || ApiHost().empty() || !GetExperimentVariant(game::ExperimentNames::RewardedApp)) co_return;
    GameState::Player->events.On<game::ConsumablePurchasedModelEvent>(
        *manager, [manager = platform::Ref(*manager)](const auto& bought) {
            const auto* product = ET::Find<game::IAPComponent>(bought.entity_template_id());
            if (manager && product) WrapErrors(manager->TryCelebrateIap(product->msrp_pennies()));
        });
    if (GameState::Player->record.rewarded_user_ever_init())
        co_await manager->Init();
    else
        WrapErrors(InitAndFlag(manager));
}

void RegisterRewardedPlay(Features& features) {
    game::AddRewardedPlayCommands(*features.commands);
    game::AddProgressiveLtvCommands(*features.commands);
    game::AnswerRequirement(game::RewardedUserRequirement,
                            [](const auto&, const auto&, auto) { return int(!!User()); });
    game::AnswerRequirement(game::RewardedExperimentVariantRequirement,
                            [](const auto&, const game::Requirement& requirement, auto) {
                                return User() ? User()->GetExperimentVariant(requirement.check_subject()) : 0;
                            });
    game::FeatureHooks::CelebrateLevelUp = [](int level) {
        if (ServiceLocator::RewardedPlay) WrapErrors(ServiceLocator::RewardedPlay->TryCelebrateLevelUp(level));
    };
}

} // namespace client
