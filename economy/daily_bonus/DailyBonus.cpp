#include "economy/daily_bonus/DailyBonus.h"

#include "content/compiler/ContentChecks.h"
#include "economy/daily_bonus/DailyBonusKinds.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/PlayerActions.h"
#include "state/Requirements.h"

namespace game {

using namespace std::chrono_literals;

namespace {

using Content = DailyBonusSystemComponent;

/// Returns the cooldown of the last variant whose requirements the player meets. If there is none, returns that of the
/// first variant.
std::chrono::seconds CoolDownOf(const google::protobuf::RepeatedPtrField<DailyBonusCoolDownVariant>& variants,
                                const LivePlayer& player, Time now) {
    const DailyBonusCoolDownVariant* chosen = &variants[0];
    for (const auto& variant : variants)
        if (CheckUnlock(RequirementsOf(variant), player, now)) chosen = &variant;
    return std::chrono::seconds(chosen->reward_frequency_seconds());
}

const google::protobuf::RepeatedPtrField<DailyBonusCoolDownVariant>& VariantsOf(const Content& content) {
    return content.has_last_claim_cooldown() ? content.last_claim_cooldown().variants()
                                             : content.experimental_cooldown().variants();
}

Time PeriodStart(const DailyBonus& bonus) { return ToTime(bonus.state->state_generation_date()); }

const DailyBonusKind& KindOf(const Content& content) {
    return content.has_random_cards() ? CardsBonus : content.has_turn_progress() ? TurnsBonus : LadderBonus;
}

/// Finds the content and the player's state of a daily bonus. If `etid` is no valid daily bonus, logs an error and
/// returns none.
std::optional<DailyBonus> FindDailyBonus(const LivePlayer& player, int etid, Time now) {
    const auto* content = FindComponent<Content>(player, etid);
    const std::string contentError = content ? client::FindContentError(*content) : "not found";
    if (contentError.empty()) return DailyBonus{player, etid, *content, FindDailyBonusState(player, etid), now};
    logger.Error("Daily bonus {}: {}", etid, contentError);
    return {};
}

bool NeedsNewPeriod(const DailyBonus& bonus) { return !bonus.state || KindOf(bonus.content).needsNewPeriod(bonus); }

} // namespace

// --- Periods

bool IsWithin(Time start, TimeSpan length, Time now) { return now < start + length && start <= now + length; }

TimeSpan DailyBonus::Period() const {
    return content.has_time_of_day() ? TimeSpan(24h) : TimeSpan(CoolDownOf(VariantsOf(content), player, now));
}

Time DailyBonus::NextClaimDate() const {
    if (content.has_time_of_day()) {
        const auto& daily = content.time_of_day();
        const std::chrono::seconds offset(player.record.utc_offset_seconds());
        const std::chrono::hours hour(daily.local_hour());
        Time local = now + offset;
        if (local >= GetStartOfDay(local) + hour) local += std::chrono::hours(daily.reward_frequency_hours());
        return GetStartOfDay(local) + hour - offset;
    }
    const bool startsAtLastClaim = content.has_last_claim_cooldown();
    if (!state || (startsAtLastClaim && !state->has_last_claim_date())) return now;
    const Time periodStart = startsAtLastClaim ? ToTime(state->last_claim_date()) : PeriodStart(*this);
    return IsWithin(periodStart, Period(), now) ? periodStart + Period() : now;
}

Time DailyBonus::TodaysClaimDate() const {
    if (content.has_time_of_day()) return NextClaimDate() - 24h;
    return state && IsWithin(PeriodStart(*this), Period(), now) ? PeriodStart(*this) : now;
}

bool DailyBonus::IsOutdated() const {
    // Compares the start of the current period with the stored one. If the current period starts less than half a
    // period later, or up to a whole period earlier, the cause is a change of the time zone. Such a difference does not
    // count.
    const TimeSpan passed = TodaysClaimDate() - PeriodStart(*this);
    return passed >= Period() / 2 || passed < -Period();
}

// --- Functions for all kinds of daily bonus

bool IsDailyBonusUnlocked(const LivePlayer& player, int etid, Time now) {
    const auto bonus = FindDailyBonus(player, etid, now);
    return bonus && CheckVisibleAndUnlocked(RequirementsOf(bonus->content), player, now);
}

const DailyBonusState* FindDailyBonusState(const Player& player, int etid) {
    const auto found = player.daily_bonus().find(etid);
    return found == player.daily_bonus().end() ? nullptr : &found->second;
}

bool DailyBonusUpdateRequired(const LivePlayer& player, int etid, Time now) {
    const auto bonus = FindDailyBonus(player, etid, now);
    return bonus && NeedsNewPeriod(*bonus);
}

bool HasClaimableReward(const LivePlayer& player, int etid, Time now) {
    if (!IsDailyBonusUnlocked(player, etid, now)) return false;
    const auto bonus = FindDailyBonus(player, etid, now);
    return bonus->state && KindOf(bonus->content).canClaim(*bonus);
}

TimeSpan TimeUntilClaimable(const LivePlayer& player, int etid, Time now) {
    const auto bonus = FindDailyBonus(player, etid, now);
    return bonus && bonus->state ? std::max(TimeSpan{}, bonus->NextClaimDate() - now) : TimeSpan{};
}

// --- Commands

PlayerCommand CreateUpdateDailyBonusStateCommand(int etid) {
    UpdateDailyBonusStateCommand payload;
    payload.set_daily_bonus_entity_template_id(etid);
    return Command(std::move(payload));
}

/// Starts a new period if one is due. Does nothing if another screen has already started it.
static void StartPeriodIfDue(LivePlayer& player, int etid, Time now) {
    const auto bonus = FindDailyBonus(player, etid, now);
    if (!bonus || !NeedsNewPeriod(*bonus)) return;
    DailyBonusState newState = bonus->state ? *bonus->state : DailyBonusState();
    KindOf(bonus->content).startPeriod(player, *bonus, newState);
    (*player.record.mutable_daily_bonus())[etid] = std::move(newState);
}

PlayerCommandResult ExecuteCommand(const UpdateDailyBonusStateCommand& command, CommandScope& scope) {
    StartPeriodIfDue(scope.player, command.daily_bonus_entity_template_id(), scope.now);
    return OkResult();
}

PlayerCommand CreateIncrementDailyBonusProgressCommand(int etid, std::string progressKey) {
    IncrementDailyBonusProgressCommand payload;
    payload.set_daily_bonus_entity_template_id(etid);
    payload.set_progress_key(std::move(progressKey));
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const IncrementDailyBonusProgressCommand& command, CommandScope& scope) {
    const int etid = command.daily_bonus_entity_template_id();
    if (!FindDailyBonusState(scope.player, etid)) return OkResult(); // the player does not have the bonus yet
    // The first turn after midnight must count for the new day, so the new period starts first.
    if (command.progress_key() == DailyTurnsPlayed) StartPeriodIfDue(scope.player, etid, scope.now);
    ++(*(*scope.player.record.mutable_daily_bonus())[etid].mutable_progress())[command.progress_key()];
    return OkResult();
}

PlayerCommand CreateClaimDailyBonusCommand(int etid, int index) {
    ClaimDailyBonusCommand payload;
    payload.set_daily_bonus_entity_template_id(etid);
    payload.set_claimed_index(index);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimDailyBonusCommand& command, CommandScope& scope) {
    const int etid = command.daily_bonus_entity_template_id();
    const auto bonus = FindDailyBonus(scope.player, etid, scope.now);
    if (!bonus || !bonus->state) return ErrorResult("Failed to claim daily bonus reward!");
    GrantResult grantResult;
    KindOf(bonus->content)
        .claim(scope, *bonus, scope.player.record.mutable_daily_bonus()->at(etid), command.claimed_index(),
               grantResult);
    GenericGrantsCommandResult result;
    for (Grant& grant : grantResult.Flattened()) *result.add_grants() = std::move(grant);
    // There is nothing to grant if no reward is due, for example after a second tap.
    if (result.grants().empty()) return OkResult(std::move(result));
    DailyBonusClaimedModelEvent claimed;
    claimed.set_entity_template_id(etid);
    *claimed.mutable_rewards_granted() = result.grants();
    scope.player.Raise(std::move(claimed));
    return OkResult(std::move(result));
}

void AddDailyBonusCommands(CommandTable& commands) {
    commands.Add<UpdateDailyBonusStateCommand>();
    MarkAutomatic<UpdateDailyBonusStateCommand>();
    commands.Add<IncrementDailyBonusProgressCommand>();
    commands.Add<ClaimDailyBonusCommand>();
}

} // namespace game
