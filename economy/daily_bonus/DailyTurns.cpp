#include "economy/daily_bonus/DailyTurns.h"

#include "content/KnownETs.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusKinds.h"

namespace game {

namespace {

int CountTurns(const DailyBonusState& state) {
    const auto played = state.progress().find(DailyTurnsPlayed);
    return played == state.progress().end() ? 0 : played->second;
}

/// Returns the next step to claim if it is reached, else null.
const DailyBonusTurnProgress::Item* FindDue(const DailyBonus& bonus) {
    const auto& steps = bonus.content.turn_progress().items();
    const int paid = bonus.state->turn_progress().claimed_size(), turns = CountTurns(*bonus.state);
    return paid < steps.size() && turns > 0 && turns >= steps[paid].turns() ? &steps[paid] : nullptr;
}

} // namespace

const DailyBonusKind TurnsBonus{
    .isOver = [](const DailyBonus& bonus) { return !FindDue(bonus) && bonus.IsOutdated(); },
    .canClaim = [](const DailyBonus& bonus) { return FindDue(bonus) != nullptr; },
    .begin =
        [](LivePlayer&, const DailyBonus& bonus, DailyBonusState& state) {
            state.mutable_turn_progress()->clear_claimed();
            state.mutable_progress()->erase(DailyTurnsPlayed);
            *state.mutable_state_generation_date() = ToTimestamp(bonus.TodaysClaimDate());
        },
    .claim =
        [](CommandScope& scope, const DailyBonus& bonus, DailyBonusState& state, int, GrantResult& given) {
            const auto* due = FindDue(bonus);
            if (!due) return;
            state.mutable_turn_progress()->add_claimed(true);
            given = ProcessGrants(scope.player, due->rewards(), scope.now,
                                  scope.CreateContext(GrantContextType::DailyBonus));
        },
};

int CountDailyTurns(const Player& player) {
    const auto* state = FindDailyBonusState(player, KnownETs::DailyBonusTurns);
    return state ? CountTurns(*state) : 0;
}

const DailyBonusTurnProgress* FindDailyTurnSteps(const LivePlayer& player) {
    const auto* bonus = FindComponent<DailyBonusSystemComponent>(player, KnownETs::DailyBonusTurns);
    return bonus && !bonus->turn_progress().items().empty() ? &bonus->turn_progress() : nullptr;
}

int CountPaidDailyTurnSteps(const Player& player) {
    const auto* state = FindDailyBonusState(player, KnownETs::DailyBonusTurns);
    return state ? state->turn_progress().claimed_size() : 0;
}

std::optional<DailyTurns> GetDailyTurns(const LivePlayer& player) {
    const auto* steps = FindDailyTurnSteps(player);
    if (!steps || !FindDailyBonusState(player, KnownETs::DailyBonusTurns)) return std::nullopt;
    const int turns = CountDailyTurns(player);
    for (const auto& step : steps->items())
        if (step.turns() >= turns) return DailyTurns{turns, step.turns()};
    return std::nullopt;
}

} // namespace game
