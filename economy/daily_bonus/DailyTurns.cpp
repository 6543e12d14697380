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

/// Returns the next step to claim; null if the player has not reached it, or has claimed all steps.
const DailyBonusTurnProgress::Item* FindClaimableStep(const DailyBonus& bonus) {
    const auto& steps = bonus.content.turn_progress().items();
    const int claimed = bonus.state->turn_progress().claimed_size(), turns = CountTurns(*bonus.state);
    return claimed < steps.size() && turns > 0 && turns >= steps[claimed].turns() ? &steps[claimed] : nullptr;
}

} // namespace

const DailyBonusKind TurnsBonus{
    .needsNewPeriod = [](const DailyBonus& bonus) { return !FindClaimableStep(bonus) && bonus.IsOutdated(); },
    .canClaim = [](const DailyBonus& bonus) { return FindClaimableStep(bonus) != nullptr; },
    .startPeriod =
        [](LivePlayer&, const DailyBonus& bonus, DailyBonusState& state) {
            state.mutable_turn_progress()->clear_claimed();
            state.mutable_progress()->erase(DailyTurnsPlayed);
            *state.mutable_state_generation_date() = ToTimestamp(bonus.TodaysClaimDate());
        },
    .claim =
        [](CommandScope& scope, const DailyBonus& bonus, DailyBonusState& state, int, GrantResult& grantResult) {
            const auto* step = FindClaimableStep(bonus);
            if (!step) return;
            state.mutable_turn_progress()->add_claimed(true);
            grantResult = ProcessGrants(scope.player, step->rewards(), scope.now,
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

int CountClaimedDailyTurnSteps(const Player& player) {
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
