#include "state/EngagementMods.h"

#include "platform/core/Log.h"
#include "state/ISimulationManager.h"
#include "state/PlayerActions.h"
#include "state/Requirements.h"

namespace game {

namespace {

const platform::Log modsLog("game.EngagementMod");

/// Returns the average number of turns per day over the latest days, rounded down. Returns 0 if too few days are
/// recorded.
float CalcDailyTurnsAvg(const EngagementCalcMethodDailyTurnsAvg& method, const Player& player) {
    const auto& days = player.recent_days_turns_played();
    const int count = std::min(method.avg_days(), days.size());
    if (days.size() < method.min_days() || count <= 0) return 0;
    return float(std::accumulate(days.end() - count, days.end(), 0) / count);
}

std::optional<float> TryGetValue(const EngagementModComponent& content, const LivePlayer& player, Time now) {
    if (!CheckRequirements(content.requirements(), player, now)) return std::nullopt;
    const float activity = content.has_daily_turns_avg() ? CalcDailyTurnsAvg(content.daily_turns_avg(), player) : 0;
    for (const EngagementModValue& range : content.mod_values())
        if (range.min_threshold() <= activity && (range.max_threshold() <= 0 || activity <= range.max_threshold()))
            return range.value();
    return std::nullopt;
}

std::optional<float> ComputeCurrentFactor(const LivePlayer& player, int engagementModEtid, Time now) {
    const auto* content = FindComponent<EngagementModComponent>(player, engagementModEtid);
    return content ? TryGetValue(*content, player, now) : std::nullopt;
}

} // namespace

std::optional<float> FindEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                            const std::string& uniqueValueId, Time now) {
    const auto& storedFactors = player.record.engagement_mod_values();
    const auto factor = storedFactors.find(uniqueValueId);
    return factor != storedFactors.end() ? factor->second : ComputeCurrentFactor(player, engagementModEtid, now);
}

std::optional<float> TryGetEngagementModValue(const LivePlayer& player, int engagementModEtid,
                                              const std::string& uniqueValueId, Time now, bool forceRefresh) {
    const auto& storedFactors = player.record.engagement_mod_values();
    if (const auto factor = storedFactors.find(uniqueValueId); !forceRefresh && factor != storedFactors.end())
        return factor->second;
    const auto factor = ComputeCurrentFactor(player, engagementModEtid, now);
    if (factor) WrapErrors(client::Enqueue(CreateSetEngagementModValueCommand(uniqueValueId, *factor)));
    return factor;
}

float GetValueModifiedByEngagement(const LivePlayer& player, float baseValue, int engagementModEtid,
                                   const std::string& uniqueValueId, Time now) {
    return TryGetEngagementModValue(player, engagementModEtid, uniqueValueId, now).value_or(1) * baseValue;
}

int GetValueModifiedByEngagement(const LivePlayer& player, int baseValue, int engagementModEtid,
                                 const std::string& uniqueValueId, Time now) {
    const auto factor = TryGetEngagementModValue(player, engagementModEtid, uniqueValueId, now);
    return factor ? int(std::nearbyint(*factor * float(baseValue))) : baseValue;
}

void ForceRefreshEngagementModValue(const LivePlayer& player, int engagementModEtid, const std::string& uniqueValueId,
                                    Time now) {
    (void)TryGetEngagementModValue(player, engagementModEtid, uniqueValueId, now, true);
}

platform::Task<void> ClearEngagementModValue(std::string uniqueValueId) {
    co_await client::Enqueue(CreateClearEngagementModValueCommand(std::move(uniqueValueId)));
}

PlayerCommand CreateSetEngagementModValueCommand(std::string id, float value) {
    SetEngagementModValueCommand command;
    command.set_id(std::move(id));
    command.set_value(value);
    return Command(std::move(command));
}
PlayerCommand CreateClearEngagementModValueCommand(std::string id) {
    ClearEngagementModValueCommand command;
    command.set_id(std::move(id));
    return Command(std::move(command));
}
PlayerCommand CreateForceResetAllEngagementModValuesCommand() {
    return Command(ForceResetAllEngagementModValuesCommand());
}

PlayerCommandResult ExecuteCommand(const SetEngagementModValueCommand& command, CommandScope& scope) {
    modsLog.Info("Executing SetEngagementModValue command.");
    (*scope.player.record.mutable_engagement_mod_values())[command.id()] = command.value();
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const ClearEngagementModValueCommand& command, CommandScope& scope) {
    modsLog.Info("Executing ClearEngagementModValue command.");
    scope.player.record.mutable_engagement_mod_values()->erase(command.id());
    return OkResult();
}
PlayerCommandResult ExecuteCommand(const ForceResetAllEngagementModValuesCommand&, CommandScope& scope) {
    modsLog.Info("Executing ForceResetAllEngagementModValues command.");
    scope.player.record.clear_engagement_mod_values();
    return OkResult();
}

void AddEngagementModCommands(CommandTable& commands) {
    commands.Add<SetEngagementModValueCommand>();
    MarkAutomatic<SetEngagementModValueCommand>();
    commands.Add<ClearEngagementModValueCommand>();
    commands.Add<ForceResetAllEngagementModValuesCommand>();
}

} // namespace game
