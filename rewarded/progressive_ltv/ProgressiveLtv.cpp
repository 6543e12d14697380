#include "rewarded/progressive_ltv/ProgressiveLtv.h"

#include "analytics/Stats.h"
#include "content/KnownETs.h"
#include "state/Requirements.h"

namespace game {

namespace {

using client::StatsAction;
using client::StatsProp;
using Bar = RewardedAppProgressiveLtvBar;

constexpr int HistoryLength = 200;
constexpr int Computed = -1; // in the content, means that the game calculates the value itself

const RewardedAppComponent* ContentOf(const LivePlayer& player) {
    return FindComponent<RewardedAppComponent>(player, KnownETs::FeatureRewardedApp);
}

int Round(float value) { return int(std::nearbyint(double(value))); } // rounds halves to the even number

void Append(google::protobuf::RepeatedField<std::int32_t>& history, int value) {
    history.Add(value);
    if (history.size() > HistoryLength) history.erase(history.begin());
}

/// Recent ad revenue of the player. All amounts are in thousandths of a cent.
struct AdRevenue {
    int Sum = 0, Periods = 0;
    float PerTurn = 0;
};
AdRevenue GetRecentAdRevenue(const Player& player) {
    const auto &milliCentHistory = player.rewarded_progressive_periodic_ltv_milli_pennies(),
               &centHistory = player.rewarded_progressive_periodic_ltv();
    const bool usesMilliCents = milliCentHistory.size() > centHistory.size();
    const auto& history = usesMilliCents ? milliCentHistory : centHistory;
    AdRevenue value{.Periods = history.size()};
    for (const int each : history) value.Sum += each * (usesMilliCents ? 1 : 1000);
    if (value.Sum >= 1 && value.Periods >= 1) value.PerTurn = float(value.Sum) / float(value.Periods);
    return value;
}

/// Computes how many turns the player needs to fill the next bar. By then, the ad revenue from the player should exceed
/// all payments to the player.
void BeginComputedBar(Player& player, const Bar& bar) {
    std::string& log = *player.mutable_rewarded_progressive_debug_log();
    const int totalPayout =
        bar.accumulated_reward_usd_pennies_for_calculation() == Computed
            ? player.rewarded_progressive_ltv_total_rewarded_usd_pennies() + bar.reward_usd_pennies()
            : bar.accumulated_reward_usd_pennies_for_calculation();
    const int desiredRevenue = Round(float(totalPayout) / bar.desired_ltv_margin() * 1000);
    const int adRevenue = Round(float(player.lifetime_ads_rev_dollars()) * 100'000);
    const int requiredRevenue = Round(bar.percent_effort_in_bar() * float(desiredRevenue - adRevenue));
    log += fmt::format("   nextBarEndRewardsCalc: {}   desiredLtvAtNextBarEndMilliPennies: {}", totalPayout,
                       desiredRevenue);
    log += fmt::format("adsLtvMilliPennies: {}   requiredLtvForNextBar: {}", adRevenue, requiredRevenue);

    const AdRevenue recent = GetRecentAdRevenue(player);
    std::string kind = "default";
    int turns = bar.default_turns_for_bar();
    if (recent.PerTurn > 0) {
        log +=
            fmt::format("   ltvLast100TurnsMilliPennies: {}   ltvPerTurnMilliPennies: {}", recent.Sum, recent.PerTurn);
        const int neededTurns = Round(float(requiredRevenue) / recent.PerTurn);
        kind = neededTurns < bar.min_turns_for_bar() ? "min" : "dynamic";
        turns = std::max(neededTurns, bar.min_turns_for_bar());
    } else {
        log += fmt::format("   used DefaultTurnsForBar  ltvLast100TurnsMilliPennies: {}   "
                           "RewardedProgressivePeriodicLtv.Count: {}",
                           recent.Sum, player.rewarded_progressive_periodic_ltv_size());
    }
    const int turnsPerSegment = bar.turns_per_bar_segment();
    if (turns % turnsPerSegment) turns += turnsPerSegment - turns % turnsPerSegment;
    player.set_rewarded_progressive_ltv_bar_total_required_turns(turns);
    log += fmt::format("   totalTurnsRequiredNextBar: {}", turns);
    client::Stats::Count(StatsAction::progressive_ltv_new_bar,
                         {{StatsProp::progressive_ltv_bar, player.rewarded_progressive_ltv_bar_index() + 1},
                          {StatsProp::ltv_last_100_turns, float(recent.Sum) / 1000},
                          {StatsProp::ltv_per_turn, recent.PerTurn / 1000},
                          {StatsProp::total_ads_ltv, float(adRevenue) / 1000},
                          {StatsProp::required_ltv_for_bar, float(requiredRevenue) / 1000},
                          {StatsProp::type, kind},
                          {StatsProp::total_turns, turns},
                          {StatsProp::usd_pennies, bar.reward_usd_pennies()}});
}

void CompleteBar(LivePlayer& livePlayer, const Bar& bar) {
    Player& player = livePlayer.record;
    const auto& bars = ContentOf(livePlayer)->progressive_ltv_bars();
    std::string& log = *player.mutable_rewarded_progressive_debug_log();
    if (!log.empty()) log += "\n";
    log += fmt::format("   segment bar: {}", player.rewarded_progressive_ltv_bar_index() + 1);
    player.set_rewarded_progressive_ltv_bar_segment_index(0);
    // Goes on to the next bar. The last bar is repeated.
    player.set_rewarded_progressive_ltv_bar_index(
        std::min(player.rewarded_progressive_ltv_bar_index() + 1, bars.size() - 1));
    const Bar& nextBar = bars[player.rewarded_progressive_ltv_bar_index()];

    RewardedProgressiveLtvCompletedModelEvent completed;
    completed.set_offer_completed(bar.rewarded_offer_id());
    completed.set_reward_usd_pennies(bar.reward_usd_pennies());
    completed.set_next_reward_usd_pennies(nextBar.reward_usd_pennies());
    *player.add_rewarded_progressive_queued_events() = Wrap<ModelEvent>(std::move(completed));
    const int total = player.rewarded_progressive_ltv_total_rewarded_usd_pennies() + bar.reward_usd_pennies();
    player.set_rewarded_progressive_ltv_total_rewarded_usd_pennies(total);
    log += fmt::format("   total rewarded pennies: {}", total);
    if (nextBar.total_turns_in_bar() == Computed) return BeginComputedBar(player, nextBar);
    client::Stats::Count(StatsAction::progressive_ltv_new_bar,
                         {{StatsProp::progressive_ltv_bar, player.rewarded_progressive_ltv_bar_index() + 1},
                          {StatsProp::total_turns, nextBar.total_turns_in_bar()},
                          {StatsProp::usd_pennies, nextBar.reward_usd_pennies()},
                          {StatsProp::type, "default"}});
}

bool IsCountingTurns(const LivePlayer& player, Time now) {
    return CheckFeature(player, KnownETs::FeatureRewardedApp, now) && IsProgressiveLtv(player, now);
}

} // namespace

bool IsProgressiveLtv(const LivePlayer& player, Time now) {
    const auto* content = ContentOf(player);
    return content && !content->progressive_ltv_bars().empty() &&
           CheckRequirements(content->progressive_ltv_feature_requirements(), player, now);
}

ProgressiveBar GetProgressiveBar(const LivePlayer& player) {
    const Player& record = player.record;
    const auto& bars = ContentOf(player)->progressive_ltv_bars();
    const Bar& bar = bars[std::clamp(record.rewarded_progressive_ltv_bar_index(), 0, bars.size() - 1)];
    const int turns = bar.total_turns_in_bar() == Computed ? record.rewarded_progressive_ltv_bar_total_required_turns()
                                                           : bar.total_turns_in_bar();
    const int filledTurns = bar.turns_per_bar_segment() * record.rewarded_progressive_ltv_bar_segment_index();
    return {&bar, turns, turns > 0 ? float(filledTurns) / float(turns) : 0};
}

void IncrementProgressiveLtv(LivePlayer& player, Time now) {
    if (!IsCountingTurns(player, now)) return;
    Player& record = player.record;
    const ProgressiveBar before = GetProgressiveBar(player);
    record.set_rewarded_progressive_ltv_progress_within_segment(
        record.rewarded_progressive_ltv_progress_within_segment() + 1);
    if (record.rewarded_progressive_ltv_progress_within_segment() < before.Content->turns_per_bar_segment()) return;
    record.set_rewarded_progressive_ltv_progress_within_segment(0);
    record.set_rewarded_progressive_ltv_bar_segment_index(record.rewarded_progressive_ltv_bar_segment_index() + 1);
    const ProgressiveBar bar = GetProgressiveBar(player);
    RewardedProgressiveLtvIncrementedModelEvent progress;
    progress.set_progress_fill_before(before.FilledFraction);
    progress.set_progress_fill_now(bar.FilledFraction);
    progress.set_reward_usd_pennies(bar.Content->reward_usd_pennies());
    *record.add_rewarded_progressive_queued_events() = Wrap<ModelEvent>(std::move(progress));
    const int countedTurns = record.rewarded_progressive_ltv_bar_segment_index() * bar.Content->turns_per_bar_segment();
    if (countedTurns >= bar.Turns) CompleteBar(player, *bar.Content);
}

void FillProgressiveBarExceptLastTurn(LivePlayer& player, Time now) {
    if (!IsCountingTurns(player, now)) return;
    const ProgressiveBar bar = GetProgressiveBar(player);
    const int turnsPerSegment = bar.Content->turns_per_bar_segment();
    if (bar.Turns < 1 || turnsPerSegment < 1) return;
    player.record.set_rewarded_progressive_ltv_bar_segment_index((bar.Turns - 1) / turnsPerSegment);
    player.record.set_rewarded_progressive_ltv_progress_within_segment(turnsPerSegment - 1);
}

void TrackAccumulatedLtvPeriod(LivePlayer& player) {
    Player& record = player.record;
    const double dollars = record.lifetime_ads_rev_dollars();
    auto& centHistory = *record.mutable_rewarded_progressive_periodic_ltv();
    auto& milliCentHistory = *record.mutable_rewarded_progressive_periodic_ltv_milli_pennies();
    // Saves of older versions have a second history, in whole cents. It is deleted once the new history has 50 entries.
    if (record.rewarded_progressive_total_tracked_ltv() >= 1 && !centHistory.empty()) {
        if (milliCentHistory.size() >= 50) {
            centHistory.Clear();
        } else {
            const int cents = Round(float(dollars) * 100);
            Append(centHistory, cents - record.rewarded_progressive_total_tracked_ltv());
            record.set_rewarded_progressive_total_tracked_ltv(cents);
        }
    }
    Append(milliCentHistory, int((dollars - record.rewarded_progressive_total_tracked_ltv_double()) * 100 * 1000));
    record.set_rewarded_progressive_total_tracked_ltv_double(dollars);
}

PlayerCommand CreateRewardedInitProgressiveLtvCommand() { return Command(RewardedInitProgressiveLtvCommand()); }

PlayerCommandResult ExecuteCommand(const RewardedInitProgressiveLtvCommand&, CommandScope& scope) {
    Player& player = scope.player.record;
    if (player.rewarded_progressive_total_ltv_init()) return OkResult();
    player.set_rewarded_progressive_total_tracked_ltv(Round(float(player.lifetime_ads_rev_dollars()) * 100));
    player.set_rewarded_progressive_total_ltv_init(true);
    return OkResult();
}

PlayerCommand CreateRewardedIncrementProgressiveLtvCommand(bool clearStoredEvents) {
    RewardedIncrementProgressiveLtvCommand payload;
    payload.set_clearstoredevents(clearStoredEvents);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const RewardedIncrementProgressiveLtvCommand& command, CommandScope& scope) {
    if (command.clearstoredevents()) scope.player.record.clear_rewarded_progressive_queued_events();
    return OkResult();
}

/// Does nothing. Saves of older versions may still contain this command.
PlayerCommandResult ExecuteCommand(const TrackAccumulatedLtvCommand&, CommandScope&) { return OkResult(); }

void AddProgressiveLtvCommands(CommandTable& commands) {
    commands.Add<RewardedInitProgressiveLtvCommand>();
    commands.Add<RewardedIncrementProgressiveLtvCommand>();
    commands.Add<TrackAccumulatedLtvCommand>();
}

} // namespace game
