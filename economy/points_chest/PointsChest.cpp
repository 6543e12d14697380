#include "economy/points_chest/PointsChest.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "state/experiments/ExperimentManager.h"
#include "state/LootTables.h"

namespace game {

namespace {

/// Returns the settings of the chest; null if there are none.
const PointsChestComponent* ContentOf(const LivePlayer& player) {
    return FindComponent<PointsChestComponent>(player, PointsChestEtid(player));
}

PointsChestState NewChest(const LivePlayer& player, bool isOnCooldown) {
    PointsChestState chest;
    const auto* content = ContentOf(player);
    if (!content) return chest;
    chest.set_turns_to_open(content->turns_to_open());
    if (isOnCooldown) chest.set_turns_to_unlock(content->turns_cooldown());
    return chest;
}

/// Draws a reward, preferably one that was not drawn from this chest yet. None if the player can get nothing from the
/// loot table.
std::optional<Grant> DrawReward(LivePlayer& player, const PointsChestState& chest, Time now) {
    const auto* table = FindComponent<LootTableComponent>(player, PointsChestEtid(player));
    if (!table) return {};
    const std::vector<Grant> drawnGrants(chest.picked_grants().begin(), chest.picked_grants().end());
    for (const std::span<const Grant> exclude : {std::span(drawnGrants), std::span<const Grant>()}) {
        const LootTableResult drawn = ProcessLootTable(player, *table, now, {.exclude = exclude});
        if (!drawn.ResourceGrants.empty()) return drawn.ResourceGrants.front();
        if (!drawn.OtherGrants.empty()) return drawn.OtherGrants.front();
    }
    return {};
}

} // namespace

int PointsChestEtid(const LivePlayer& player) {
    return client::GetExperimentVariant(player, ExperimentNames::FeaturePointsChest, 0) == 2
               ? KnownETs::PointsChestTest
               : KnownETs::PointsChestMain;
}

PointsChestState GetPointsChest(const LivePlayer& player) {
    return player.record.has_points_chest_state() ? player.record.points_chest_state() : NewChest(player, false);
}

bool IsChestUnlocked(const PointsChestState& chest) { return chest.turns_to_unlock() < 1; }

bool CanOpenChest(const PointsChestState& chest) {
    return IsChestUnlocked(chest) && chest.turns_to_open() < 1 && chest.reward_picks_left() > 0;
}

int ReachedTier(const PointsChestComponent& content, int points) {
    for (int tier = content.tiers_size() - 1; tier >= 0; --tier)
        if (content.tiers(tier).points_needed() <= points && content.tiers(tier).reward_picks() > 0) return tier;
    return -1;
}

int NextTier(const PointsChestComponent& content, int points) {
    return std::min(ReachedTier(content, points) + 1, content.tiers_size() - 1);
}

PlayerCommand CreatePointsChestIncPointsCommand(int amount) {
    PointsChestIncPointsCommand payload;
    payload.set_amount(amount);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PointsChestIncPointsCommand& command, CommandScope& scope) {
    const auto* content = ContentOf(scope.player);
    PointsChestState chest = GetPointsChest(scope.player);
    if (!content || CanOpenChest(chest)) return OkResult();
    if (IsChestUnlocked(chest)) {
        chest.set_points(chest.points() + command.amount());
        chest.set_turns_to_open(chest.turns_to_open() - 1);
        if (chest.turns_to_open() < 1) {
            const int tier = ReachedTier(*content, chest.points());
            if (tier < 0)
                chest = NewChest(scope.player, true);
            else
                chest.set_reward_picks_left(content->tiers(tier).reward_picks());
        }
    } else {
        chest.set_turns_to_unlock(chest.turns_to_unlock() - 1);
    }
    *scope.player.record.mutable_points_chest_state() = std::move(chest);
    scope.player.Raise(PointsChestStateUpdatedModelEvent());
    return OkResult();
}

PlayerCommand CreatePointsChestPickRewardCommand(int pickedIndex) {
    PointsChestPickRewardCommand payload;
    payload.set_picked_index(pickedIndex);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PointsChestPickRewardCommand& command, CommandScope& scope) {
    PointsChestState chest = GetPointsChest(scope.player);
    GenericGrantsCommandResult result;
    if (!CanOpenChest(chest) || client::Contains(chest.picked_indices(), command.picked_index()))
        return OkResult(std::move(result));
    const auto reward = DrawReward(scope.player, chest, scope.now);
    if (reward) {
        GrantResult given;
        ProcessGrant(scope.player, *reward, scope.now, scope.CreateContext(GrantContextType::PointsChest), given);
        *result.add_grants() = *reward;
    } else {
        logger.Error("The points chest has no rewards for this player");
    }
    chest.set_reward_picks_left(chest.reward_picks_left() - 1);
    chest.add_picked_indices(command.picked_index());
    *chest.add_picked_grants() = reward.value_or(Grant());
    if (chest.reward_picks_left() < 1) chest = NewChest(scope.player, true);
    *scope.player.record.mutable_points_chest_state() = std::move(chest);
    scope.player.Raise(PointsChestStateUpdatedModelEvent());
    return OkResult(std::move(result));
}

void AddPointsChestCommands(CommandTable& commands) {
    commands.Add<PointsChestIncPointsCommand>();
    commands.Add<PointsChestPickRewardCommand>();
}

} // namespace game
