#include "modes/travel_world/TravelWorldManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "progression/achievements/Goals.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"

namespace client {

using platform::DetachedTask;
using platform::Task;
namespace KnownETs = game::KnownETs;

namespace {
constexpr auto introFlag = "travel_world_intro", visitFlag = "travel_event_tab";
const game::TravelWorldState& State() { return GameState::Player->record.travel_world_state(); }
} // namespace

void TravelWorldManager::Init() {
    MatchHooks::TurnTaken.Add(*this, &TravelWorldManager::OnTurnTaken);
    // Claims the stamps of each reached goal at once, so that the next turn already counts towards the next goal.
    GameState::Player->events.On<game::AchievementScoredModelEvent>(*this, [this](const auto& scored) {
        if (scored.entity_template_id() == KnownETs::FeatureTravelWorld) WrapErrors(ClaimTurnProgress());
    });
    if (!IsFeatureUnlocked()) return;
    WrapErrors(ClaimTurnProgress()); // claims a goal that was reached just before the game was closed
    TryExpireAchievement();
    WrapErrors(SelectNextLocations());
}

bool TravelWorldManager::IsFeatureUnlocked() const {
    return GameState::Player && game::TravelWorldTuning(*GameState::Player) &&
           Feature::IsUnlocked(KnownETs::FeatureTravelWorld);
}

bool TravelWorldManager::CanOpenSquare() const {
    return game::FindOpenTravelLocation(GameState::Player->record) &&
           game::TravelStamps(*GameState::Player, GameTime::Now()) >=
               game::TravelWorldTuning(*GameState::Player)->cost_open_square();
}

Task<void> TravelWorldManager::SelectNextLocations() {
    const ReentrancyGuard guard(isOffering);
    if (!guard || !IsFeatureUnlocked()) co_return;
    const auto offer =
        game::NextTravelOffer(*GameState::Player, [](int limit) { return Random::Shared().Next(limit); });
    if (!offer.etids.empty()) co_await Enqueue(game::CreateTravelWorldOfferCommand(offer));
}

DetachedTask<void> TravelWorldManager::ClaimTurnProgress() {
    if (!IsFeatureUnlocked()) co_return;
    const auto rewards = co_await ClaimReachedTiers({KnownETs::FeatureTravelWorld});
    if (rewards.empty()) co_return;
    ShowRewardsAfterTurn(rewards);
    TryStartExpirationTimer(true);
    for (const auto& grant : rewards)
        Stats::Count(StatsAction::travel_currency_earn,
                     {{StatsProp::source, std::string("turns")}, {StatsProp::quantity, grant.grant_amount()}});
}

// --- Expiry

bool TravelWorldManager::IsExpirationVariant() const {
    return GetExperimentVariant(ExperimentNames::FeatureTravelWorld) == 2;
}

std::optional<platform::Time> TravelWorldManager::ExpirationTimerEnd() const {
    if (!IsExpirationVariant() || !State().has_achievement_expires_at_timestamp()) return std::nullopt;
    return game::ToTime(State().achievement_expires_at_timestamp());
}

std::optional<platform::Time> TravelWorldManager::ProgressExpiresAt() const {
    const auto& goals = GameState::Player->record.achievement_states();
    const auto goal = goals.find(KnownETs::FeatureTravelWorld);
    return goal != goals.end() && goal->second.score() > 0 ? ExpirationTimerEnd() : std::nullopt;
}

void TravelWorldManager::OnTurnTaken(const TurnSummary& turn) {
    if (!IsFeatureUnlocked() || !game::FindOpenTravelLocation(GameState::Player->record)) return;
    TryExpireAchievement();
    if (!turn.Letters.empty()) TryStartExpirationTimer(false);
}

void TravelWorldManager::TryExpireAchievement() {
    if (const auto end = ProgressExpiresAt(); end && GameTime::Now() >= *end)
        WrapErrors(Enqueue(game::CreateTravelWorldTimerCommand(false, true)));
}

void TravelWorldManager::TryStartExpirationTimer(bool force) {
    if (!IsExpirationVariant() || !GameState::Player->record.has_travel_world_state()) return;
    const auto end = ExpirationTimerEnd();
    if (force || !end || GameTime::Now() >= *end) WrapErrors(Enqueue(game::CreateTravelWorldTimerCommand(true, false)));
}

bool TravelWorldManager::HasSeenIntro() const { return game::CheckFlag(*GameState::Player, introFlag); }
void TravelWorldManager::MarkIntroSeen() {
    if (!HasSeenIntro()) WrapErrors(Enqueue(game::CreateSetFlagCommand(introFlag, 1)));
}

bool TravelWorldManager::WasVisited() const { return game::CheckFlag(*GameState::Player, visitFlag); }
void TravelWorldManager::MarkVisited() {
    if (!WasVisited()) WrapErrors(Enqueue(game::CreateSetFlagCommand(visitFlag, 1)));
}

TravelWorldManager& Travel() { return *ServiceLocator::TravelWorldManager; }

} // namespace client
