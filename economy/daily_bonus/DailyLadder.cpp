#include "economy/daily_bonus/DailyLadder.h"

#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusKinds.h"

namespace game {

namespace {

bool IsFreeGiftDue(const DailyBonus& bonus) { return bonus.NextClaimDate() <= bonus.now; }

int LastStep(const DailyBonusState& state) {
    return state.has_rv_ladder() ? state.rv_ladder().last_rv_ladder_index_claimed() : -1;
}

bool IsLadderOver(const DailyBonus& bonus) {
    if (!bonus.state->has_rv_ladder()) return true;
    if (LastStep(*bonus.state) < 0) return false;
    const std::chrono::seconds length(bonus.content.rv_ladder().rv_ladder_reset_seconds());
    return !IsWithin(ToTime(bonus.state->rv_ladder().first_rv_ladder_claimed_at()), length, bonus.now);
}

void ClaimStep(CommandScope& scope, const DailyBonus& bonus, DailyBonusState& state, int index, GrantResult& given) {
    const auto& content = bonus.content.rv_ladder();
    const auto give = [&](const Grant& gift) {
        ProcessGrant(scope.player, gift, scope.now, scope.CreateContext(GrantContextType::DailyBonusRvLadderFree),
                     given);
    };
    if (index == FreeLadderGift) {
        if (!IsFreeGiftDue(bonus)) return;
        *state.mutable_last_claim_date() = ToTimestamp(scope.now);
        return give(content.free_reward());
    }
    // If the ladder resets during a video, that video pays for the new next step.
    const int next = LastStep(state) + 1;
    if (index < next || next >= content.rv_reward_ladder_size()) return;
    state.mutable_rv_ladder()->set_last_rv_ladder_index_claimed(next);
    if (next == 0) *state.mutable_rv_ladder()->mutable_first_rv_ladder_claimed_at() = ToTimestamp(scope.now);
    give(content.rv_reward_ladder(next));
}

} // namespace

const DailyBonusKind LadderBonus{
    .isOver = &IsLadderOver,
    .canClaim =
        [](const DailyBonus& bonus) {
            return IsFreeGiftDue(bonus) ||
                   LastStep(*bonus.state) + 1 < bonus.content.rv_ladder().rv_reward_ladder_size();
        },
    .begin =
        [](LivePlayer&, const DailyBonus& bonus, DailyBonusState& state) {
            if (!state.has_rv_ladder()) *state.mutable_state_generation_date() = ToTimestamp(bonus.now);
            state.mutable_rv_ladder()->set_last_rv_ladder_index_claimed(-1);
        },
    .claim = &ClaimStep,
};

bool IsFreeLadderGiftReady(const LivePlayer& player, int etid, Time now) {
    return IsDailyBonusUnlocked(player, etid, now) && TimeUntilClaimable(player, etid, now) <= TimeSpan{};
}

int LastLadderStep(const Player& player, int etid) {
    const auto* state = FindDailyBonusState(player, etid);
    return state ? LastStep(*state) : -1;
}

std::optional<Time> LadderResetsAt(const LivePlayer& player, int etid) {
    const auto* bonus = FindComponent<DailyBonusSystemComponent>(player, etid);
    if (!bonus || LastLadderStep(player, etid) < 0) return {};
    return ToTime(FindDailyBonusState(player, etid)->rv_ladder().first_rv_ladder_claimed_at()) +
           std::chrono::seconds(bonus->rv_ladder().rv_ladder_reset_seconds());
}

} // namespace game
