#include "modes/events/GameEventManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/events/EventPrizes.h"
#include "modes/events/TurnEvents.h"
#include "services/social/SocialManager.h"
#include "state/EngagementMods.h"
#include "state/Feature.h"
#include "ui/Features.h"

namespace client {

namespace KnownETs = game::KnownETs;

namespace {

EventManager& Service() { return *ServiceLocator::Social->Events; }

/// How often the action is among them.
int CountMatches(const std::vector<EventAction>& actions, const std::string& type,
                 const GameEventManager::Values& values) {
    return int(std::ranges::count_if(actions, [&](const EventAction& action) {
        return action.ActionType == type &&
               game::CheckRequirements(action.Requirements, game::DictionaryRequirementsValueProvider(values),
                                       GameTime::Now());
    }));
}

/// Who plays much needs more.
int GoalFor(int threshold) {
    return game::GetValueModifiedByEngagement(*GameState::Player, threshold, KnownETs::EngagementModDailyGoals, "dau",
                                              GameTime::Now());
}

} // namespace

std::vector<EventInstance> GameEventManager::GetActiveEvents() const {
    const auto& social = ServiceLocator::Social;
    if (!GameState::Player || !social || !social->Events || !Feature::IsUnlocked(KnownETs::FeatureEvents)) return {};
    auto events = Service().GetCurrentActiveEvents();
    std::erase_if(events, [](const EventInstance& event) {
        return (event.Scope == "Solo" && !Feature::IsUnlocked(KnownETs::FeatureEventsSolo)) ||
               (!Service().HasRegistered(event.UniqueId) &&
                !game::CheckRequirements(event.Requirements, *GameState::Player, GameTime::Now()));
    });
    return events;
}

bool GameEventManager::CanLogAction(const EventInstance& event, const std::string& action, const Values& values) const {
    const bool hasJoined = Service().HasRegistered(event.UniqueId);
    return CountMatches(hasJoined ? event.Scoring : event.Registration, action, values) > 0;
}

bool GameEventManager::LogAction(const std::string& action, const Values& values, int amount) {
    bool isCounted = false;
    for (const EventInstance& event : GetActiveEvents()) {
        if (!CanLogAction(event, action, values)) continue;
        isCounted = true;
        ForceRegisterAndScore(event, amount * CountMatches(event.Scoring, action, values));
    }
    return isCounted;
}

void GameEventManager::ForceRegisterAndScore(const EventInstance& event, int amount) { Service().Earn(event, amount); }

std::optional<int> GameEventManager::NextGoal(const EventInstance& event, int score) const {
    const auto tiers = event.PrizeTiers();
    if (tiers.empty()) return std::nullopt;
    const auto next =
        std::ranges::find_if(tiers, [&](const auto& tier) { return score < GoalFor(tier.StartThreshold); });
    return GoalFor((next == tiers.end() ? tiers.back() : *next).EndThreshold);
}

bool GameEventManager::HasClaimedAllThresholdRewards(const EventInstance& event) const {
    const auto* state = Service().GetEventState(event.UniqueId);
    return state && !state->Scores.empty() && state->HighestThresholdClaimed >= int(event.PrizeTiers().size());
}

void RegisterGameEvents(Features& features) {
    game::AddEventPrizeCommands(*features.commands);
    features.SocialManager(ServiceLocator::Events);
    FollowTurns();
}

} // namespace client
