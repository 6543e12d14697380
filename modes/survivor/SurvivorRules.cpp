#include "modes/survivor/SurvivorRules.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/RandomManager.h"
#include "state/ReplacedRuns.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {
const std::string runningFlag = "survivor_tournament_running";
} // namespace

const SurvivorModeComponent* SurvivorTuning(const LivePlayer& player) {
    return FindComponent<SurvivorModeComponent>(player, KnownETs::FeatureSurvivorMode);
}

bool IsSurvivorRunning(const Player& player) { return CheckFlag(player, runningFlag); }

bool CanEnterSurvivor(const LivePlayer& player, Time now) {
    const auto* tuning = SurvivorTuning(player);
    return tuning && tuning->currency_cost_etid() > 0 && tuning->currency_cost_amount() > 0 &&
           GetResourceValue(player, tuning->currency_cost_etid(), now) >= tuning->currency_cost_amount();
}

const SurvivorModeRewardTuning*
FindSurvivorReward(const google::protobuf::RepeatedPtrField<SurvivorModeRewardTuning>& rewards, int place) {
    const auto found = std::ranges::find_if(rewards, [&](const auto& reward) {
        return reward.final_position_range().min() <= place && place <= reward.final_position_range().max();
    });
    return found == rewards.end() ? nullptr : &*found;
}

std::vector<Grant> SurvivorPrize(const LivePlayer& player, int place) {
    const auto* tuning = SurvivorTuning(player);
    const auto* reward = tuning ? FindSurvivorReward(tuning->reward_tuning(), place) : nullptr;
    return reward ? std::vector<Grant>(reward->rewards().begin(), reward->rewards().end()) : std::vector<Grant>();
}

int LastSurvivorPrizePlace(const LivePlayer& player) {
    int lastPlace = 0;
    if (const auto* tuning = SurvivorTuning(player))
        for (const auto& reward : tuning->reward_tuning())
            if (!reward.rewards().empty()) lastPlace = std::max(lastPlace, reward.final_position_range().max());
    return lastPlace;
}

const SurvivorModeRoundBucketTuning* FindSurvivorBucket(const LivePlayer& player, const SurvivorModeRound& round,
                                                        Time now) {
    const auto& buckets = round.bucket_tuning();
    const auto found = std::ranges::find_if(
        buckets, [&](const auto& bucket) { return bool(CheckRequirements(bucket.requirements(), player, now)); });
    return found != buckets.end() ? &*found : buckets.empty() ? nullptr : &buckets[0];
}

int SurvivorPlace(int remaining, bool hasSurvived) {
    // A player who misses the goal does not win, even if no opponent is left.
    return remaining <= 1 && !hasSurvived ? 2 : std::max(remaining, 1);
}

PlayerCommand CreateSurvivorModeResetCommand(const std::map<std::int64_t, std::string>& opponents) {
    SurvivorModeResetCommand payload;
    payload.mutable_bots_profiles()->insert(opponents.begin(), opponents.end());
    return Command(std::move(payload));
}
PlayerCommand CreateSurvivorModeStartRoundCommand(QuibbletGameState board, int lettersGoal) {
    SurvivorModeStartRoundCommand payload;
    *payload.mutable_new_board() = std::move(board);
    payload.set_letters_goal(lettersGoal);
    return Command(std::move(payload));
}
PlayerCommand CreateSurvivorModeEndRoundCommand(int opponentsLost, int letterPoints, int taskPoints) {
    SurvivorModeEndRoundCommand payload;
    payload.set_num_bots_lost(opponentsLost);
    payload.set_letter_points(letterPoints);
    payload.set_task_points(taskPoints);
    return Command(std::move(payload));
}
PlayerCommand CreateSurvivorModeLeaderboardCommand(std::int64_t rankingId, int previousPlace) {
    SurvivorModeLeaderboardCommand payload;
    payload.set_cur_leaderboard_id(rankingId);
    payload.set_prev_leaderboard_rank(previousPlace);
    return Command(std::move(payload));
}
PlayerCommand CreateCloseSurvivorCommand() { return CreateSetFlagCommand(runningFlag, 0); }
std::vector<PlayerCommand> CreateEndSurvivorCommands(const LivePlayer& player, int place) {
    std::vector commands{CreateCloseSurvivorCommand()};
    if (auto prize = SurvivorPrize(player, place); !prize.empty())
        commands.push_back(CreateRewardGrantsCommand(std::move(prize), GrantContextType::survivor_end_reward));
    return commands;
}

static PlayerCommandResult ExecuteCommand(const SurvivorModeResetCommand& command, CommandScope& scope) {
    if (!CanEnterSurvivor(scope.player, scope.now)) return ErrorResult("no tuning, bad cost or not enough currency");
    const auto& tuning = *SurvivorTuning(scope.player);
    GrantResource(scope.player, tuning.currency_cost_etid(), -tuning.currency_cost_amount(), scope.now,
                  scope.CreateContext(GrantContextType::survivor_entry));
    auto& state = *scope.player.record.mutable_survivor_mode_state();
    const std::int64_t ranking = state.last_leaderboard_instance_id();
    state.Clear();
    state.set_last_leaderboard_instance_id(ranking);
    state.set_players_remaining(int(command.bots_profiles().size()) + 1);
    // Sorts the opponents by id, so that executing the command again gives the same order.
    for (const auto& [id, picture] :
         std::map<std::int64_t, std::string>(command.bots_profiles().begin(), command.bots_profiles().end())) {
        (*state.mutable_bot_players())[id] = true;
        (*state.mutable_bot_profiles())[id] = picture;
        state.add_bot_players_order(id);
    }
    (*scope.player.record.mutable_flags())[runningFlag] = 1;
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SurvivorModeStartRoundCommand& command, CommandScope& scope) {
    auto& state = *scope.player.record.mutable_survivor_mode_state();
    state.set_letters_goal(command.letters_goal());
    *state.mutable_board_state() = command.new_board();
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SurvivorModeEndRoundCommand& command, CommandScope& scope) {
    scope.player.record.mutable_flags()->erase(SurvivorBuyBackCostFlag);
    auto& state = *scope.player.record.mutable_survivor_mode_state();
    state.set_round_index(state.round_index() + 1);
    state.set_total_letter_points(state.total_letter_points() + command.letter_points());
    state.set_total_task_points(state.total_task_points() + command.task_points());
    state.clear_players_eliminated_last_round();
    std::vector<std::int64_t> eliminated;
    for (const std::int64_t id : state.bot_players_order())
        if (state.bot_players().at(id)) eliminated.push_back(id);
    auto& random = scope.player.Get<RandomManager>();
    client::Shuffle(eliminated, [&](int n) { return random.RollExclusive("survivor", 0, n); });
    eliminated.resize(std::min(eliminated.size(), size_t(std::max(command.num_bots_lost(), 0))));
    for (const std::int64_t id : eliminated) {
        (*state.mutable_bot_players())[id] = false;
        state.add_players_eliminated_last_round(id);
    }
    state.set_players_remaining(state.players_remaining() - int(eliminated.size()));
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const SurvivorModeLeaderboardCommand& command, CommandScope& scope) {
    auto& state = *scope.player.record.mutable_survivor_mode_state();
    const std::int64_t previousRankingId = state.last_leaderboard_instance_id();
    if (previousRankingId == command.cur_leaderboard_id()) return OkResult();
    state.set_last_leaderboard_instance_id(command.cur_leaderboard_id());
    const auto* tuning = SurvivorTuning(scope.player);
    // If the device's clock was wrong, the same ranking can end twice. Its reward must be granted only once.
    constexpr auto paidRankingKey = "survivor_ranking";
    SurvivorModeState emptyState;
    const bool isPaid = FindReplacedRun(scope.player.record, paidRankingKey, previousRankingId, emptyState);
    const auto* reward = previousRankingId > 0 && command.prev_leaderboard_rank() > 0 && tuning && !isPaid
                             ? FindSurvivorReward(tuning->leaderboard_final_rewards(), command.prev_leaderboard_rank())
                             : nullptr;
    if (!reward) return OkResult();
    BackUpRun(scope.player.record, paidRankingKey, previousRankingId, emptyState, scope.now);
    return OkResult(ProcessGrants(scope.player, reward->rewards(), scope.now,
                                  scope.CreateContext(GrantContextType::survivor_leaderboard_reward))
                        .ToCommandResult());
}

void AddSurvivorCommands(CommandTable& commands) {
    commands.Add<SurvivorModeEndRoundCommand>();
    commands.Add<SurvivorModeLeaderboardCommand>();
    commands.Add<SurvivorModeResetCommand>();
    commands.Add<SurvivorModeStartRoundCommand>();
}

} // namespace game
