#pragma once

#include "state/Grants.h"

namespace game {

/// The grants that a loot table has rolled. They have not been given to the player yet.
struct LootTableResult {
    std::vector<Grant> ResourceGrants;
    std::vector<Grant> OtherGrants;

    /// Returns one grant for each resource, with the sum of its amounts.
    std::vector<Grant> FlattenedResourceGrants() const;
    /// Gives the grants to the player. Returns what the player has received.
    GrantResult Execute(LivePlayer& player, Time now, const GrantContext& context) const;
};

/// Options that override how a table is rolled.
struct LootTableOptions {
    /// Outcomes that contain one of these grants, with the same subject and amount, are skipped.
    std::span<const Grant> exclude = {};
    int count = 1;
    std::optional<LootTableRollType> rollType = {};
};

/// Rolls a table with the player's random stream. Skips outcomes whose requirements are not met.
LootTableResult ProcessLootTable(LivePlayer& player, const LootTableComponent& table, Time now,
                                 const LootTableOptions& options = {});
/// Rolls the table of a content record. Logs an error and returns none if the record has no table.
std::optional<LootTableResult> ProcessLootTable(LivePlayer& player, int lootTableEtid, Time now,
                                                std::span<const Grant> exclude = {});

/// Draws `count` random grants from the table. Grants in `avoid` and duplicates are drawn only if there are not enough
/// others.
LootTableResult FillFromLootTable(LivePlayer& player, const LootTableComponent& table, int count,
                                  std::span<const Grant> avoid, Time now);
std::optional<LootTableResult> FillFromLootTable(LivePlayer& player, int lootTableEtid, int count,
                                                 std::span<const Grant> avoid, Time now);

/// Returns all grants of one type that the table could give now, without rolling. If an id is passed, returns only the
/// grants with that subject.
std::vector<Grant> GetPossibleGrants(const LivePlayer& player, const LootTableComponent& table, GrantType type,
                                     int subjectId, Time now);

} // namespace game
