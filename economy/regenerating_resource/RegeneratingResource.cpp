#include "economy/regenerating_resource/RegeneratingResource.h"

#include "state/Commands.h"
#include "state/Resources.h"

namespace game {

using std::chrono::seconds;

namespace {

const google::protobuf::Timestamp* FindTimer(const Player& player, int resourceEtid) {
    const auto& timers = player.regenerating_resource_state();
    const auto timer = timers.find(resourceEtid);
    return timer == timers.end() ? nullptr : &timer->second;
}

seconds RegenerationPeriod(const LivePlayer& player, int resourceEtid) {
    const auto* resource = FindComponent<ResourceComponent>(player, resourceEtid);
    return seconds(resource ? resource->regenerate_resource_seconds() : 0);
}

} // namespace

int GetRegenerateAmount(const LivePlayer& player, int resourceEtid) {
    const auto* resource = FindComponent<ResourceComponent>(player, resourceEtid);
    return resource ? std::max(1, resource->regenerate_resource_amount()) : 0;
}

bool IsRegenerating(const LivePlayer& player, int resourceEtid, Time now) {
    return GetResourceValue(player, resourceEtid, now) < GetRegeneratingResourceMaxValue(player, resourceEtid);
}

bool IsRegenerationDue(const LivePlayer& player, int resourceEtid, Time now) {
    const auto* timer = FindTimer(player, resourceEtid);
    // A timer that is more than one period ahead was set by a wrong clock, so it counts as due.
    return IsRegenerating(player, resourceEtid, now) &&
           (!timer || ToTime(*timer) <= now || ToTime(*timer) > now + RegenerationPeriod(player, resourceEtid));
}

int GetSecondsUntilNextResource(const LivePlayer& player, int resourceEtid, Time now) {
    if (!IsRegenerating(player, resourceEtid, now)) return -1;
    const auto* timer = FindTimer(player, resourceEtid);
    return timer ? int(std::chrono::duration_cast<seconds>(ToTime(*timer) - now).count()) : 0;
}

Time GetResourceReachesMaxTime(const LivePlayer& player, int resourceEtid, Time now) {
    const int amount = GetRegenerateAmount(player, resourceEtid);
    const int missing =
        GetRegeneratingResourceMaxValue(player, resourceEtid) - GetResourceValue(player, resourceEtid, now);
    if (amount < 1 || missing <= 0) return now;
    return now + RegenerationPeriod(player, resourceEtid) * std::int64_t((missing + amount - 1) / amount);
}

PlayerCommand CreateRegenerateResourcesCommand(const std::vector<int>& resources) {
    RegenerateResourcesCommand payload;
    payload.mutable_resources()->Assign(resources.begin(), resources.end());
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RegenerateResourcesCommand& command, CommandScope& scope) {
    LivePlayer& player = scope.player;
    for (const int etid : command.resources()) {
        const seconds period = RegenerationPeriod(player, etid);
        if (period < seconds(1) || !IsRegenerating(player, etid, scope.now)) continue;
        const auto* timer = FindTimer(player, etid);
        Time next = timer ? std::min<Time>(ToTime(*timer), scope.now + period) : scope.now + period;
        while (next < scope.now && IsRegenerating(player, etid, scope.now)) {
            const int before = GetResourceValue(player, etid, scope.now);
            GrantResource(player, etid, GetRegenerateAmount(player, etid), scope.now,
                          scope.CreateContext(GrantContextType::RegeneratingResource));
            // If the player cannot hold more units, sets `next` to the future, which ends the loop.
            next = GetResourceValue(player, etid, scope.now) > before ? next + period : scope.now + period;
        }
        (*player.record.mutable_regenerating_resource_state())[etid] = ToTimestamp(next);
    }
    return OkResult();
}

void AddRegeneratingResourceCommands(CommandTable& commands) {
    commands.Add<RegenerateResourcesCommand>(SavePolicy::Deferred);
}

} // namespace game
