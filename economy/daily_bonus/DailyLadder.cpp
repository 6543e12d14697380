#include "economy/daily_bonus/DailyLadder.h"

#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyBonusKinds.h"

namespace game {

namespace {

bool IsFreeGiftDue(const DailyBonus& bonus) { return bonus.NextClaimDate() <= bonus.now; }

int LastClaimedStep(const DailyBonusState& state) {
    return state.has_rv_ladder() ? state.rv_ladder().last_rv_ladder_index_claimed() : -1;
}

bool IsLadderOver(const DailyBonus& bonus) {
    if (!bonus.state->has_rv_ladder()) return true;
    if (LastClaimedStep(*bonus.state) < 0) return false;
    const std::chrono::seconds length(bonus.content.rv_ladder().rv_ladder_reset_seconds());
    return !IsWithin(ToTime(bonus.state->rv_ladder().first_rv_ladder_claimed_at()), length, bonus.now);
}

void ClaimStep(CommandScope& scope, const DailyBonus& bonus, DailyBonusState& state, int index,
               GrantResult& grantResult) {
    const auto& content = bonus.content.rv_ladder();
    const auto grantGift = [&](const Grant& gift) {
        ProcessGrant(scope.player, gift, scope.now, scope.CreateContext(GrantContextType::DailyBonusRvLadderFree),
                     grantResult);
    };
    if (index == FreeLadderGift) {
        if (!IsFreeGiftDue(bonus)) return;
        *state.mutable_last_claim_date() = ToTimestamp(scope.now);
        return grantGift(content.free_reward());
    }
    // If the ladder resets while the player watches a video for a later step, the video pays for the first step of the
    // new ladder.
    const int nextStep = LastClaimedStep(state) + 1;
    if (index < nextStep || nextStep >= content.rv_reward_ladder_size()) return;
    state.mutable_rv_ladder()->set_last_rv_ladder_index_claimed(nextStep);
    if (nextStep == 0) *state.mutable_rv_ladder()->mutable_first_rv_ladder_claimed_at() = ToTimestamp(scope.now);
    grantGift(content.rv_reward_ladder(nextStep));
}

} // namespace

const DailyBonusKind LadderBonus{
    .needsNewPeriod = &IsLadderOver,
    .canClaim =
        [](const DailyBonus& bonus) {
            return IsFreeGiftDue(bonus) ||
                   LastClaimedStep(*bonus.state) + 1 < bonus.content.rv_ladder().rv_reward_ladder_size();
        },
    .startPeriod =
        [](LivePlayer&, const DailyBonus& bonus, DailyBonusState& state) {
            if (!state.has_rv_ladder()) *state.mutable_state_generation_date() = ToTimestamp(bonus.now);
            state.mutable_rv_ladder()->set_last_rv_ladder_index_claimed(-1);
        },
    .claim = &ClaimStep,
};

bool IsFreeLadderGiftReady(const LivePlayer& player, int etid, Time now) {
    return IsDailyBonusUnlocked(player, etid, now) && TimeUntilClaimable(player, etid, now) <= TimeSpan{};
}

int LastClaimedLadderStep(const Player& player, int etid) {
    const auto* state = FindDailyBonusState(player, etid);
    return state ? LastClaimedStep(*state) : -1;
}

std::optional<Time> LadderResetTime(const LivePlayer& player, int etid) {
    const auto* bonus = FindComponent<DailyBonusSystemComponent>(player, etid);
    if (!bonus || LastClaimedLadderStep(player, etid) < 0) return {};
    return ToTime(FindDailyBonusState(player, etid)->rv_ladder().first_rv_ladder_claimed_at()) +
           std::chrono::seconds(bonus->rv_ladder().rv_ladder_reset_seconds());
}

} // namespace game
