#include "modes/events/EventPrizes.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "match/lifecycle/OldWackyMatches.h"
#include "services/social/SocialManager.h"
#include "state/EngagementMods.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/TrustedGains.h"

namespace game {

namespace {

constexpr int maxLogLines = 200;

bool IsPrizeClaimed(const Player& player, const LogEventRewardClaimedCommand& prize) {
    const auto& claimedThresholds = player.claimed_event_reward_thresholds();
    if (prize.threshold_id() < 1) return client::Contains(player.claimed_event_rewards(), prize.event_id());
    const auto highest = claimedThresholds.find(prize.event_id());
    return highest != claimedThresholds.end() && highest->second >= prize.threshold_id();
}

} // namespace

PlayerCommand CreateLogEventRewardClaimedCommand(std::int64_t eventId, const std::vector<Grant>& grants,
                                                 std::string description, int threshold) {
    LogEventRewardClaimedCommand payload;
    payload.set_event_id(eventId);
    payload.mutable_grants()->Assign(grants.begin(), grants.end());
    payload.set_plaintext_description(std::move(description));
    payload.set_threshold_id(threshold);
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const LogEventRewardClaimedCommand& command, CommandScope& scope) {
    Player& player = scope.player.record;
    if (IsPrizeClaimed(player, command)) return OkResult();
    auto& log = *player.mutable_event_performance_log();
    *log.Add() = command.plaintext_description();
    if (log.size() > maxLogLines) log.erase(log.begin());
    if (command.threshold_id() < 1)
        player.add_claimed_event_rewards(command.event_id());
    else
        (*player.mutable_claimed_event_reward_thresholds())[command.event_id()] = command.threshold_id();
    return OkResult(
        ProcessGrants(scope.player, command.grants(), scope.now, scope.CreateContext(GrantContextType::Event))
            .ToCommandResult());
}

void AddEventPrizeCommands(CommandTable& commands) {
    commands.Add<LogEventRewardClaimedCommand>(SavePolicy::Urgent);
    // Gives each prize a unique name, by which saves can be compared. If the player continues another save, that save
    // receives the prizes that it lacks.
    RegisterGainName<LogEventRewardClaimedCommand>(
        [](const auto& prize) { return fmt::format("event {} {}", prize.event_id(), prize.threshold_id()); });
}

} // namespace game

namespace client {

namespace {

/// Returns all events; an empty list until the player and the service are available.
const std::vector<EventInstance>& AllEvents() {
    static const std::vector<EventInstance> none;
    const auto& social = ServiceLocator::Social;
    return social && social->Events && GameState::Player ? social->Events->Catalog() : none;
}
/// Returns the events that `isIncluded` accepts, latest first.
std::vector<EventInstance> FilterEvents(bool (*isIncluded)(const EventInstance& event)) {
    std::vector<EventInstance> events;
    std::ranges::copy_if(AllEvents() | std::views::reverse, std::back_inserter(events), isIncluded);
    return events;
}
bool TakesPart(const EventInstance& event) { return ServiceLocator::Social->Events->HasRegistered(event.UniqueId); }

/// Whether the event has prizes of this kind, and no game mode grants them itself.
bool HasPrizesFor(PrizesFor kind, const EventInstance& event) {
    const EventTypeRules& rules = RulesOf(event.Type);
    return !event.PrizeTiers.empty() && rules.Prizes == kind && rules.Payer == PaidBy::Events;
}

const std::string factorPrefix = "event ";
constexpr int playFactorEtid = game::KnownETs::EngagementModDailyGoals;
std::string FactorIdOf(const EventInstance& event) { return factorPrefix + std::to_string(event.UniqueId); }

/// Returns the points that this player needs for a prize: `threshold`, adjusted to how much the player plays.
int PointsFor(const EventInstance& event, int threshold) {
    const auto factor =
        game::FindEngagementModValue(*GameState::Player, playFactorEtid, FactorIdOf(event), GameTime::Now());
    return int(std::nearbyint(factor.value_or(1) * float(threshold)));
}

void DeleteFactorsOfOldEvents() {
    std::set<std::string> currentIds;
    for (const EventInstance& event : AllEvents()) currentIds.insert(FactorIdOf(event));
    if (currentIds.empty()) return; // the events are not loaded, for example without a connection
    std::vector<std::string> outdatedIds;
    for (const auto& [id, factor] : GameState::Player->record.engagement_mod_values())
        if (id.starts_with(factorPrefix) && !currentIds.contains(id)) outdatedIds.push_back(id);
    for (std::string& id : outdatedIds) WrapErrors(game::ClearEngagementModValue(std::move(id)));
}

} // namespace

// --- Places in a ranking

std::vector<EventInstance> FindUnclaimedEvents() {
    return FilterEvents([](const EventInstance& event) {
        return event.EndsOn <= GameTime::Now() && HasPrizesFor(PrizesFor::Places, event) && TakesPart(event) &&
               !Contains(GameState::Player->record.claimed_event_rewards(), event.UniqueId);
    });
}

platform::DetachedTask<std::optional<EventResult>> ClaimEventPrize(EventInstance event) {
    const auto claim = co_await ServiceLocator::Social->Events->ClaimPlace(event);
    if (!claim) co_return std::nullopt;
    const auto result = co_await Enqueue(game::CreateLogEventRewardClaimedCommand(
        event.UniqueId, claim->Prize ? claim->Prize->Rewards : std::vector<game::Grant>(),
        fmt::format("{}({}) place {}", event.TemplateName, event.UniqueId, claim->Rank + 1)));
    if (event.Type == EventType::WackyMode) WrapErrors(CancelOldWackyModeMatches());
    const bool isNew = result.has_generic_grants_command_result();
    if (isNew)
        Stats::Count(StatsAction::event_reward_claimed, ServiceLocator::Social->Events->GetEventProperties(event));
    const auto& rewards = result.generic_grants_command_result().grants();
    co_return EventResult{
        .Event = std::move(event),
        .Place = claim->Rank + 1,
        .Rewards = game::GetFlattenedAndOtherGrants(std::vector<game::Grant>(rewards.begin(), rewards.end())),
        .IsNew = isNew};
}

// --- Goals in points

int EventGoals::NextPoints() const {
    return Points.empty() ? 0 : Points[std::min(std::size_t(ReachedTiers), Points.size() - 1)];
}

EventGoals GoalsOf(const EventInstance& event) {
    EventGoals goals;
    if (!HasPrizesFor(PrizesFor::Goals, event)) return goals;
    goals.Tiers = event.PrizeTiers;
    const int score = ServiceLocator::Social->Events->GetScore(event);
    for (const EventRewardTier& tier : goals.Tiers) {
        goals.Points.push_back(PointsFor(event, tier.EndThreshold));
        if (goals.ReachedTiers + 1 == int(goals.Points.size()) && score >= goals.Points.back()) ++goals.ReachedTiers;
    }
    const auto& claimedThresholds = GameState::Player->record.claimed_event_reward_thresholds();
    if (const auto claimed = claimedThresholds.find(event.UniqueId); claimed != claimedThresholds.end())
        goals.ClaimedTiers = claimed->second;
    return goals;
}

void FreezeEventGoals() {
    for (const EventInstance& event : AllEvents())
        if (event.HasStarted() && HasPrizesFor(PrizesFor::Goals, event))
            (void)game::TryGetEngagementModValue(*GameState::Player, playFactorEtid, FactorIdOf(event),
                                                 GameTime::Now());
}

std::vector<EventInstance> FindEventsWithUnclaimedGoals() {
    return FilterEvents([](const EventInstance& event) { return TakesPart(event) && GoalsOf(event).HasReward(); });
}

platform::DetachedTask<std::vector<game::Grant>> ClaimEventGoals(EventInstance event) {
    const EventGoals goals = GoalsOf(event);
    std::vector<game::PlayerCommand> claims;
    for (int tier = goals.ClaimedTiers; tier < goals.ReachedTiers; ++tier)
        claims.push_back(game::CreateLogEventRewardClaimedCommand(
            event.UniqueId, goals.Tiers[std::size_t(tier)].Rewards,
            fmt::format("{}({}) goal {}", event.TemplateName, event.UniqueId, tier + 1), tier + 1));
    std::vector<game::Grant> rewards;
    if (claims.empty()) co_return rewards;
    for (const auto& result : co_await EnqueueTogether(std::move(claims)))
        std::ranges::copy(result.generic_grants_command_result().grants(), std::back_inserter(rewards));
    co_return game::GetFlattenedAndOtherGrants(rewards);
}

static bool IsPrizeOwedByMode(const EventInstance& event) {
    const auto owesPrize = OwesEventPrize.find(event.Type);
    return owesPrize != OwesEventPrize.end() && owesPrize->second(event);
}

void ReportSettledEvents() {
    DeleteFactorsOfOldEvents();
    const auto unclaimed = FindUnclaimedEvents();
    for (const EventInstance& event : AllEvents()) {
        const auto* state = ServiceLocator::Social->Events->GetEventState(event.UniqueId);
        const int tierCount = int(event.PrizeTiers.size());
        if (state && event.EndsOn <= GameTime::Now() && state->HighestThresholdClaimed < tierCount &&
            !GoalsOf(event).HasReward() && !IsPrizeOwedByMode(event) &&
            std::ranges::find(unclaimed, event.UniqueId, &EventInstance::UniqueId) == unclaimed.end())
            ServiceLocator::Social->Events->ReportClaimed(event, tierCount);
    }
}

} // namespace client
