#pragma once

#include "state/Grants.h"

namespace game {

/// The grants that a loot table has rolled. They are not given yet.
struct LootTableResult {
    std::vector<Grant> ResourceGrants;
    std::vector<Grant> OtherGrants;

    /// Returns one grant per resource, with the sum of its amounts.
    std::vector<Grant> FlattenedResourceGrants() const;
    /// Gives all grants to the player.
    GrantResult Execute(LivePlayer& player, Time now, const GrantContext& why) const;
};

/// Options that override how a table is rolled.
struct LootTableOptions {
    /// Skips outcomes that hold a grant of the same subject and amount.
    std::span<const Grant> exclude = {};
    int count = 1;
    std::optional<LootTableRollType> rollType = {};
};

/// Rolls a table with the player's random stream. Skips rolls and outcomes whose requirements fail.
LootTableResult ProcessLootTable(LivePlayer& player, const LootTableComponent& table, Time now,
                                 const LootTableOptions& options = {});
/// Rolls the table of a content record. Logs an error if the record has none.
std::optional<LootTableResult> ProcessLootTable(LivePlayer& player, int lootTableEtid, Time now,
                                                std::span<const Grant> exclude = {});

/// Draws `count` different grants from all that the table can give. Those in `avoid`, and duplicates, are drawn only
/// when all others are used up.
LootTableResult FillFromLootTable(LivePlayer& player, const LootTableComponent& table, int count,
                                  std::span<const Grant> avoid, Time now);
std::optional<LootTableResult> FillFromLootTable(LivePlayer& player, int lootTableEtid, int count,
                                                 std::span<const Grant> avoid, Time now);

/// Returns all grants of one type that the table can give now; with an id, only those with that subject. Nothing is
/// rolled.
std::vector<Grant> GetPossibleGrants(const LivePlayer& player, const LootTableComponent& table, GrantType type,
                                     int subjectId, Time now);

} // namespace game
