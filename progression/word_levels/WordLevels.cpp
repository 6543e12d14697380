#include "progression/word_levels/WordLevels.h"

#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/Commands.h"
#include "state/Grants.h"
#include "state/Tuning.h"
#include "state/WordStages.h"

namespace game {

namespace {

const platform::Log shuffleLog("game.ShuffleWordCommand");

const google::protobuf::RepeatedField<int>& LevelsOfStage(const IEntityTemplateProvider& templates,
                                                          const EntityTemplate& level) {
    const auto* stage = FindComponent<WordStageComponent>(GetStageForLevel(templates, level));
    return stage ? stage->word_levels() : WordStageComponent::default_instance().word_levels();
}

/// Returns the player's progress in a stage, which is a group of levels; null if the player has never started it.
EntityInstance* GetMutableStageState(LivePlayer& player, int stageEtid) {
    return const_cast<EntityInstance*>(GetStageState(player, stageEtid));
}

} // namespace

const EntityTemplate* GetStageForLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level) {
    const int stage = level.components().derived().word_level_stage_parent();
    return stage > 0 ? templates.GetEntityTemplateById(stage) : nullptr;
}

int GetIndexInLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level) {
    const auto& levels = LevelsOfStage(templates, level);
    const auto found = std::ranges::find(levels, level.entity_template_id());
    return found == levels.end() ? 0 : int(found - levels.begin());
}

const EntityTemplate* GetNextLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level) {
    const auto& levels = LevelsOfStage(templates, level);
    for (int i = levels.size() - 2; i >= 0; --i)
        if (levels[i] == level.entity_template_id()) return templates.GetEntityTemplateById(levels[i + 1]);
    return nullptr;
}

bool IsLastLevel(const IEntityTemplateProvider& templates, const EntityTemplate& level) {
    const auto& levels = LevelsOfStage(templates, level);
    return levels.empty() || std::ranges::find(levels, level.entity_template_id()) == levels.end() - 1;
}

std::array<int, 3> GetStarThresholds(const WordLevelComponent& level) {
    const auto disconnectedWords = std::ranges::count_if(level.primary_layout().words(), &CrossWord::is_disconnected);
    const auto words = float(std::max<std::ptrdiff_t>(0, level.answers_size() - disconnectedWords));
    return {int(std::ceil(words * .25f)), int(std::ceil(words * .5f)), int(std::ceil(words * .75f))};
}

std::optional<Grant> GetDailyPuzzleReward(const LivePlayer& player, int starsAwarded) {
    if (!player.record.has_daily_puzzle() || starsAwarded < 1) return std::nullopt;
    const auto& puzzle = player.record.daily_puzzle();
    const auto& stars = Tuning(player).daily_puzzle_grants();
    const bool isRewarded[] = {puzzle.one_star_rewarded(), puzzle.two_star_rewarded(), puzzle.three_star_rewarded()};
    int coins = 0;
    for (int star = 0; star < std::min({starsAwarded, 3, stars.size()}); ++star)
        if (!isRewarded[star]) coins += stars[star].grant_amount();
    return MakeGrant(ResourceGrant, KnownETs::Coins, coins);
}

std::string WordLevelToName(std::string_view id) { return fmt::format("WordLevelData_{}", id); }
std::string WordLevelToName(int id) { return fmt::format("e_word_level_{:04}", id); }

PlayerCommand CreateClaimStageRewardCommand(int stageEtid) {
    ClaimStageRewardCommand payload;
    payload.set_stage_entity_template_id(stageEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ClaimStageRewardCommand& command, CommandScope& scope) {
    const int etid = command.stage_entity_template_id();
    const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
    if (!record) return ErrorResult(fmt::format("Couldn't find entity template by id {}", etid));
    const auto* stage = FindComponent<WordStageComponent>(record);
    if (!stage) return ErrorResult(fmt::format("Entity template wasn't a stage {}", etid));
    if (stage->completion_reward_etid() <= 0) return ErrorResult("Stage had no rewards");
    auto* state = GetMutableStageState(scope.player, etid);
    if (!state) return ErrorResult("Couldn't find persistent state");
    if (!state->persistent_data().has_word_stage()) return ErrorResult("Couldn't find stage state");
    if (state->persistent_data().word_stage().has_claimed_rewards()) return ErrorResult("duplicate reward claimed");

    state->mutable_persistent_data()->mutable_word_stage()->set_has_claimed_rewards(true);
    const auto grantResult = ProcessGrantList(scope.player, stage->completion_reward_etid(), scope.now,
                                              scope.CreateContext(GrantContextType::ClaimStageReward));
    if (grantResult.AllGrants.empty()) return OkResult();
    ClaimStageRewardResult result;
    const auto grants = grantResult.Flattened();
    result.mutable_grants()->Assign(grants.begin(), grants.end());
    return OkResult(std::move(result));
}

PlayerCommand CreateShuffleWordCommand(std::int64_t levelEntityId, LevelType type) {
    ShuffleWordCommand payload;
    payload.set_level_entity_id(levelEntityId);
    payload.set_level_type(type);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const ShuffleWordCommand& command, CommandScope&) {
    shuffleLog.Info("Executing shuffle word command {}", command.level_entity_id());
    return OkResult();
}

void AddWordLevelCommands(CommandTable& commands) {
    commands.Add<ClaimStageRewardCommand>();
    commands.Add<ShuffleWordCommand>();
}

} // namespace game
