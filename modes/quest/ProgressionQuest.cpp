#include "modes/quest/ProgressionQuest.h"

#include "analytics/Stats.h"
#include "app/util/SeededRandom.h"
#include "content/KnownETs.h"
#include "modes/solo/rules/SoloCommands.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/PuzzleDates.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

using std::chrono::seconds;

const ProgressionQuestComponent& Content(const LivePlayer& player) {
    const auto* content = FindComponent<ProgressionQuestComponent>(player, KnownETs::FeatureProgressionQuest);
    return content ? *content : ProgressionQuestComponent::default_instance();
}

bool IsAvailableTo(const ProgressionQuestConfig& config, const LivePlayer& player, Time now) {
    return config.schedule().recur_duration() > 0 && bool(CheckRequirements(config.requirements(), player, now));
}

/// Returns the index of the configuration whose quest is open for the player now; -1 if there is none.
int FindActiveConfig(const LivePlayer& player, Time now) {
    const auto& configs = Content(player).configs();
    for (int i = 0; i < configs.size(); ++i)
        if (IsAvailableTo(configs[i], player, now) && QuestPeriodAt(configs[i].schedule(), now).IsOpen(now)) return i;
    return -1;
}

/// Returns the configuration at `index`. If the content no longer has this index, returns the first configuration; null
/// if there are none.
const ProgressionQuestConfig* ConfigAt(const LivePlayer& player, int index) {
    const auto& configs = Content(player).configs();
    if (configs.empty()) return nullptr;
    return &configs[index >= 0 && index < configs.size() ? index : 0];
}

QuestRoundState StateOf(const ProgressionQuestState& round, const ProgressionQuestSchedule& schedule, Time now) {
    using enum QuestRoundState;
    if (round.round_over() && !round.player_lost() && !round.rewards_claimed()) return Claimable;
    const seconds length(schedule.round_duration()), lengthWithCooldown = length + seconds(schedule.round_cooldown());
    if (!round.round_over() && round.has_round_ends_at() && !IsOver(ToTime(round.round_ends_at()), length, now))
        return Active;
    return round.has_next_round_at() && !IsOver(ToTime(round.next_round_at()), lengthWithCooldown, now) ? RoundOver
                                                                                                        : NotStarted;
}

/// Whether the player's stored round is still valid. Once the quest has closed, a round is valid only while it is
/// active or has an unclaimed prize.
bool CanUseExistingState(const LivePlayer& player, Time now) {
    const auto& round = player.record.progression_quest_state();
    const auto* config = ConfigAt(player, round.config_index());
    if (!player.record.has_progression_quest_state() || round.config_index() < 0 || !config) return false;
    if (round.config_index() == FindActiveConfig(player, now)) return true;
    const auto state = StateOf(round, config->schedule(), now);
    return state == QuestRoundState::Active || state == QuestRoundState::Claimable;
}

/// The round and the configuration that a command works on.
struct RunningQuest {
    ProgressionQuestState& round;
    const ProgressionQuestConfig& config;
};
std::optional<RunningQuest> FindRunningQuest(CommandScope& scope) {
    const auto* config = FindQuestConfig(scope.player, scope.now);
    if (!config) return std::nullopt;
    auto& round = *scope.player.record.mutable_progression_quest_state();
    if (!CanUseExistingState(scope.player, scope.now)) {
        round.Clear();
        round.set_config_index(FindActiveConfig(scope.player, scope.now));
    }
    return RunningQuest{round, *config};
}

bool IsPlaying(const ProgressionQuestState& round) {
    return round.has_round_started_at() && !round.round_over() && !round.player_lost();
}

void CloseRound(const RunningQuest& quest, bool isLost, Time now) {
    quest.round.set_round_over(true);
    quest.round.set_player_lost(isLost);
    *quest.round.mutable_next_round_at() = ToTimestamp(now + seconds(quest.config.schedule().round_cooldown()));
}

} // namespace

QuestPeriod QuestPeriodAt(const ProgressionQuestSchedule& schedule, Time now) {
    const std::int64_t length = schedule.recur_duration(),
                       secondsSinceStart = std::int64_t(std::floor(platform::ToUnixTime(now))) - schedule.start_time();
    const std::int64_t periodIndex = secondsSinceStart / length - (secondsSinceStart % length < 0);
    const Time begins = platform::FromUnixTime(schedule.start_time() + periodIndex * length);
    return {begins, begins + seconds(schedule.duration()), begins + seconds(length)};
}

std::optional<QuestPeriod> FindQuestPeriod(const LivePlayer& player, Time now) {
    for (const auto& config : Content(player).configs())
        if (IsAvailableTo(config, player, now)) return QuestPeriodAt(config.schedule(), now);
    return std::nullopt;
}

const ProgressionQuestState& GetQuestRound(const LivePlayer& player, Time now) {
    return CanUseExistingState(player, now) ? player.record.progression_quest_state()
                                            : ProgressionQuestState::default_instance();
}

const ProgressionQuestConfig* FindQuestConfig(const LivePlayer& player, Time now) {
    if (CanUseExistingState(player, now))
        return ConfigAt(player, player.record.progression_quest_state().config_index());
    const int activeIndex = FindActiveConfig(player, now);
    return activeIndex < 0 ? nullptr : ConfigAt(player, activeIndex);
}

QuestRoundState GetRoundState(const LivePlayer& player, Time now) {
    const auto* config = FindQuestConfig(player, now);
    return config ? StateOf(GetQuestRound(player, now), config->schedule(), now) : QuestRoundState::NotStarted;
}

QuestOpponents MakeQuestOpponents(const ProgressionQuestConfig& config, const ProgressionQuestState& round) {
    client::SplitMix64 random(std::uint32_t(round.round_started_at().nanos()));
    const auto draw = [&](int count) { return int(random.Generate() % std::uint32_t(count)); };
    QuestOpponents opponents;
    std::vector<int> botsLeft;
    for (int bot = 0; bot < config.total_players() - 1; ++bot) {
        botsLeft.push_back(bot);
        opponents.avatarSeeds.push_back(random.Generate());
    }
    opponents.botsAtEachLevel.push_back(botsLeft);
    const int botCount = int(botsLeft.size());
    for (int level = 1; level <= config.levels(); ++level) {
        const int variation = draw(5) - 2;
        const int target =
            (botCount * config.levels() + (round.num_winning_bots() - botCount) * level) / config.levels() + variation;
        while (int(botsLeft.size()) > std::max(0, target))
            botsLeft.erase(botsLeft.begin() + draw(int(botsLeft.size())));
        opponents.botsAtEachLevel.push_back(botsLeft);
    }
    return opponents;
}

int StageOf(const ProgressionQuestConfig& config, int levelsWon) { return std::clamp(levelsWon, 0, config.levels()); }

int GetQuestReward(const ProgressionQuestConfig& config, const ProgressionQuestState& round) {
    return config.coin_reward() / (int(MakeQuestOpponents(config, round).botsAtEachLevel.back().size()) + 1);
}

int GetReviveCost(const ProgressionQuestConfig& config, int levelIndex) {
    constexpr int defaultCost = 100;
    // The content may have changed during the round, and may now have fewer levels than the player has reached. So the
    // result is at least 1.
    const int levelsLeft = std::max(1, config.levels() - levelIndex);
    for (const auto& costRange : config.revive_costs())
        if (levelsLeft >= costRange.min_level() && (costRange.max_level() == 0 || levelsLeft <= costRange.max_level()))
            return costRange.coin_cost();
    return defaultCost;
}

void WinQuestLevel(LivePlayer& player) {
    auto& round = *player.record.mutable_progression_quest_state();
    const auto* config = ConfigAt(player, round.config_index());
    if (!config || !IsPlaying(round)) return;
    round.set_level_index(round.level_index() + 1);
    if (round.level_index() >= config->levels()) round.set_round_over(true);
    round.clear_sologamestate();
    const auto opponents = MakeQuestOpponents(*config, round);
    client::Stats::Count(
        client::StatsAction::sky_quest_level_complete,
        {{client::StatsProp::level, round.level_index()},
         {client::StatsProp::bots_left, int(opponents.BotsLeftAt(StageOf(*config, round.level_index())).size())}});
}

// --- Commands

PlayerCommand CreateStartProgressionQuestRoundCommand() { return Command(StartProgressionQuestRoundCommand()); }
PlayerCommand CreateProgressionQuestSoloLevelStartedCommand(std::string difficulty, SoloQuibbletGameState board) {
    ProgressionQuestSoloLevelStartedCommand payload;
    payload.set_difficulty(std::move(difficulty));
    *payload.mutable_solo_game_state() = std::move(board);
    return Command(std::move(payload));
}
PlayerCommand CreateProgressionQuestSetLastLevelCommand() { return Command(ProgressionQuestSetLastLevelCommand()); }
PlayerCommand CreateProgressionQuestLostCommand() { return Command(ProgressionQuestLostCommand()); }
PlayerCommand CreateProgressionQuestResumeCommand() { return Command(ProgressionQuestResumeCommand()); }
PlayerCommand CreateProgressionQuestRoundOverCommand(bool didWin) {
    ProgressionQuestRoundOverCommand payload;
    payload.set_did_win(didWin);
    return Command(payload);
}
PlayerCommand CreateProgressionQuestLevelFinishedCommand(bool didWin) {
    ProgressionQuestLevelFinishedCommand payload;
    payload.set_did_win(didWin);
    return Command(payload);
}

/// Starts a round even during the cooldown, since the player may have paid to skip it. Does nothing while a round is
/// active or its prize is unclaimed.
PlayerCommandResult ExecuteCommand(const StartProgressionQuestRoundCommand&, CommandScope& scope) {
    logger.Info("Executing StartProgressionQuestRound command.");
    const auto quest = FindRunningQuest(scope);
    const auto state = GetRoundState(scope.player, scope.now);
    if (!quest || state == QuestRoundState::Active || state == QuestRoundState::Claimable) return OkResult();
    const auto& [round, config] = *quest;
    const int configIndex = round.config_index();
    const auto length = seconds(config.schedule().round_duration()),
               cooldown = seconds(config.schedule().round_cooldown());
    round.Clear();
    round.set_config_index(configIndex);
    *round.mutable_round_started_at() = ToTimestamp(scope.now);
    *round.mutable_round_ends_at() = ToTimestamp(scope.now + length);
    *round.mutable_next_round_at() = ToTimestamp(scope.now + length + cooldown);
    round.set_num_winning_bots(scope.player.Get<RandomManager>().RollInclusive("ProgressionQuest", config.min_winners(),
                                                                               config.max_winners()));
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ProgressionQuestSoloLevelStartedCommand& command, CommandScope& scope) {
    logger.Info("Executing ProgressionQuestSoloLevelStarted command.");
    auto& solo = *scope.player.record.mutable_solo_game_state();
    const auto quest = FindRunningQuest(scope);
    if (!command.has_solo_game_state() || !quest || !IsPlaying(quest->round)) {
        solo.clear_solo_game_last_used_powerups();
        return OkResult();
    }
    auto& board = *quest->round.mutable_sologamestate();
    board = command.solo_game_state();
    board.set_type(SoloBoard::ProgressionQuest);
    board.set_difficulty(command.difficulty());
    BeginSoloBoard(solo, board);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ProgressionQuestSetLastLevelCommand&, CommandScope& scope) {
    logger.Info("Executing ProgressionQuestSetLastLevel command.");
    if (const auto quest = FindRunningQuest(scope)) quest->round.set_last_completed_level(quest->round.level_index());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ProgressionQuestLostCommand&, CommandScope& scope) {
    logger.Info("Executing ProgressionQuestLost command.");
    const auto quest = FindRunningQuest(scope);
    if (!quest || !IsPlaying(quest->round)) return OkResult();
    quest->round.set_player_lost(true);
    quest->round.clear_sologamestate();
    return OkResult();
}

/// Continues the round after a lost level. The lost level then counts as won, even if it was the last one.
PlayerCommandResult ExecuteCommand(const ProgressionQuestResumeCommand&, CommandScope& scope) {
    logger.Info("Executing ProgressionQuestResume command.");
    const auto quest = FindRunningQuest(scope);
    if (!quest || !quest->round.player_lost() || quest->round.round_over()) return OkResult();
    const auto& [round, config] = *quest;
    round.set_player_lost(false);
    round.set_level_index(round.level_index() + 1);
    round.set_last_completed_level(round.level_index());
    if (round.level_index() >= config.levels()) round.set_round_over(true);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ProgressionQuestRoundOverCommand& command, CommandScope& scope) {
    logger.Info("Executing ProgressionQuestRoundOver command.");
    const auto quest = FindRunningQuest(scope);
    const bool isWon = GetRoundState(scope.player, scope.now) == QuestRoundState::Claimable;
    if (!quest || isWon != command.did_win() || (!isWon && quest->round.round_over())) return OkResult();
    CloseRound(*quest, !isWon, scope.now);
    if (!isWon) return OkResult();
    quest->round.set_rewards_claimed(true);
    GrantResource(scope.player, KnownETs::Coins, GetQuestReward(quest->config, quest->round), scope.now,
                  scope.CreateContext(GrantContextType::ProgressionQuest));
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const ProgressionQuestLevelFinishedCommand& command, CommandScope& scope) {
    logger.Info("Executing ProgressionQuestLevelFinished command.");
    if (!command.did_win()) return ExecuteCommand(ProgressionQuestLostCommand(), scope);
    WinQuestLevel(scope.player);
    return OkResult();
}

void AddProgressionQuestCommands(CommandTable& commands) {
    commands.Add<ProgressionQuestLevelFinishedCommand>();
    commands.Add<ProgressionQuestLostCommand>();
    commands.Add<ProgressionQuestResumeCommand>();
    commands.Add<ProgressionQuestRoundOverCommand>();
    commands.Add<ProgressionQuestSetLastLevelCommand>();
    commands.Add<ProgressionQuestSoloLevelStartedCommand>();
    commands.Add<StartProgressionQuestRoundCommand>();
}

} // namespace game
