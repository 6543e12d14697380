#include "modes/events/DailyTurns.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"

namespace game {

namespace {

const platform::Log logger("game.IncrementDailyBonusProgressCommand");

const DailyBonusTurnProgress* FindSteps(const LivePlayer& player, int etid) {
    const auto* bonus = FindComponent<DailyBonusSystemComponent>(player, etid);
    return bonus && bonus->has_turn_progress() ? &bonus->turn_progress() : nullptr;
}

} // namespace

std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player) {
    const auto* steps = FindSteps(player, KnownETs::DailyBonusTurns);
    const auto state = player.record.daily_bonus().find(KnownETs::DailyBonusTurns);
    if (!steps || steps->items().empty() || state == player.record.daily_bonus().end()) return std::nullopt;
    const auto played = state->second.progress().find(DailyTurnsPlayed);
    const int turns = played == state->second.progress().end() ? 0 : played->second;
    for (const auto& step : steps->items())
        if (step.turns() >= turns) return DailyTurns{turns, step.turns()};
    return std::nullopt;
}

PlayerCommand CreateIncrementDailyBonusProgressCommand(int dailyBonusEtid, std::string progressKey) {
    IncrementDailyBonusProgressCommand payload;
    payload.set_daily_bonus_entity_template_id(dailyBonusEtid);
    payload.set_progress_key(std::move(progressKey));
    return Command(std::move(payload));
}

static PlayerCommandResult ExecuteCommand(const IncrementDailyBonusProgressCommand& command, CommandScope& scope) {
    logger.Info("Executing IncrementDailyBonusProgress command.");
    auto& bonuses = *scope.player.record.mutable_daily_bonus();
    const int etid = command.daily_bonus_entity_template_id();
    const auto state = bonuses.find(etid);
    if (state != bonuses.end() && FindSteps(scope.player, etid)) // other kinds count no turns
        ++(*state->second.mutable_progress())[command.progress_key()];
    return OkResult();
}

void AddDailyTurnsCommands(CommandTable& commands) { commands.Add<IncrementDailyBonusProgressCommand>(); }

} // namespace game
