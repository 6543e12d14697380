#include "modes/events/EventPrizes.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/Log.h"
#include "services/social/SocialManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"

namespace game {

namespace {

constexpr int linesKept = 200;

bool HasHad(const Player& player, const LogEventRewardClaimedCommand& prize) {
    const auto& reached = player.claimed_event_reward_thresholds();
    if (prize.threshold_id() < 1) return client::Contains(player.claimed_event_rewards(), prize.event_id());
    const auto highest = reached.find(prize.event_id());
    return highest != reached.end() && highest->second >= prize.threshold_id();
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
    if (HasHad(player, command)) return OkResult();
    auto& log = *player.mutable_event_performance_log();
    *log.Add() = command.plaintext_description();
    if (log.size() > linesKept) log.erase(log.begin());
    if (command.threshold_id() < 1)
        player.add_claimed_event_rewards(command.event_id());
    else
        (*player.mutable_claimed_event_reward_thresholds())[command.event_id()] = command.threshold_id();
    ProcessGrants(scope.player, command.grants(), scope.now, scope.Because(GrantContextType::Event));
    return OkResult();
}

void AddEventPrizeCommands(CommandTable& commands) { commands.Add<LogEventRewardClaimedCommand>(CommandMark::Urgent); }

} // namespace game

namespace client {

std::vector<EventInstance> FindUnclaimedEvents() {
    const auto& social = ServiceLocator::Social;
    if (!social || !social->Events || !GameState::Player) return {};
    auto events = social->Events->Catalog();
    std::erase_if(events, [&](const EventInstance& event) {
        return event.Scope == "Journey" || // whose prize lies on the device
               event.EndsOn > GameTime::Now() || !social->Events->HasRegistered(event.UniqueId) ||
               Contains(GameState::Player->record.claimed_event_rewards(), event.UniqueId);
    });
    std::ranges::reverse(events);
    return events;
}

platform::Errand<std::optional<EventManager::Claim>> ClaimEventPrize(EventInstance event) {
    const auto claim = co_await ServiceLocator::Social->Events->ClaimPlace(event);
    if (claim)
        co_await Enqueue(game::CreateLogEventRewardClaimedCommand(
            event.UniqueId, claim->Prize ? claim->Prize->Rewards : std::vector<game::Grant>(),
            fmt::format("{}({}) place {}", event.TemplateName, event.UniqueId, claim->Rank + 1)));
    co_return claim;
}

} // namespace client
