#include "state/WordStages.h"

#include "platform/core/Log.h"
#include "state/EntityInstance.h"

namespace game {

namespace {

template <class Component> const Component* Find(const LivePlayer& player, int etid, std::string_view recordKind) {
    const EntityTemplate* record = player.Templates().GetEntityTemplateById(etid);
    const auto* component = FindComponent<Component>(record);
    if (record && !component) logger.Error("{} was not a {}", etid, recordKind);
    return component;
}

/// Returns the states of all started stages, the latest first. A stage that was started several times has several
/// states.
std::vector<const EntityInstance*> StartedStages(const Player& player) {
    std::vector<const EntityInstance*> stages;
    for (const auto& [id, instance] : player.level_progression_state())
        if (instance.persistent_data().has_word_stage()) stages.push_back(&instance);
    std::ranges::sort(stages, std::greater(), &EntityInstance::instance_id);
    return stages;
}

} // namespace

EntityInstance& StartStage(LivePlayer& player, const EntityTemplate& stage) {
    EntityInstance instance = CreateEntityInstance(player, stage);
    const auto id = instance.instance_id();
    return (*player.record.mutable_level_progression_state())[id] = std::move(instance);
}

const EntityInstance* GetStageState(const LivePlayer& player, int stageEtid) {
    const auto* requested = Find<WordStageComponent>(player, stageEtid, "stage");
    if (!requested) return nullptr;
    for (const EntityInstance* instance : StartedStages(player)) {
        const auto* stage = FindComponent<WordStageComponent>(TemplateOf(player, *instance));
        if (stage && stage->stage_id() == requested->stage_id()) return instance;
    }
    return nullptr;
}
bool IsStageCompleted(const LivePlayer& player, int stageEtid) {
    const EntityInstance* stage = GetStageState(player, stageEtid);
    return stage && stage->persistent_data().word_stage().is_completed();
}

WordLevelPersistentState& StartLevel(EntityInstance& stage, int levelEtid, Time now) {
    auto& level = *stage.mutable_persistent_data()->mutable_word_stage()->add_levels();
    *level.mutable_first_attempted_on() = ToTimestamp(now);
    RestartLevel(level, levelEtid, now);
    return level;
}

void RestartLevel(WordLevelPersistentState& level, int levelEtid, Time now) {
    level.set_level_entity_template_id(levelEtid);
    *level.mutable_last_attempted_on() = ToTimestamp(now);
    level.set_level_state(WordLevelState_InProgress);
    level.clear_current_words_found();
    level.clear_current_bonus_words_found();
    level.clear_unlocked_hints();
    level.clear_revealed_letters();
    level.clear_level_hash();
    level.clear_has_used_coin_spray();
    level.clear_letter_of_interest();
    level.clear_points_accumulated();
    level.clear_has_done_initial_loi_placement();
    level.set_is_flawless(true);
    level.set_is_sublime(true);
}

const WordLevelPersistentState* GetLevelState(const LivePlayer& player, int levelEtid) {
    const auto* requested = Find<WordLevelReferenceComponent>(player, levelEtid, "level");
    if (!requested) return nullptr;
    for (const EntityInstance* stage : StartedStages(player))
        for (const auto& level : std::views::reverse(stage->persistent_data().word_stage().levels())) {
            const auto* levelReference =
                FindComponent<WordLevelReferenceComponent>(player, level.level_entity_template_id());
            if (levelReference && levelReference->level_id() == requested->level_id()) return &level;
        }
    return nullptr;
}
bool IsLevelCompleted(const LivePlayer& player, int levelEtid) {
    const auto* level = GetLevelState(player, levelEtid);
    return level && level->has_ever_been_completed();
}

} // namespace game
