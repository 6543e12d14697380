#pragma once

#include "state/Grants.h"

namespace game {

/// What a loot table gave. Nothing has reached the player yet.
struct LootTableResult {
    std::vector<Grant> ResourceGrants;
    std::vector<Grant> OtherGrants;

    /// One grant per resource, with the sum of its amounts.
    std::vector<Grant> FlattenedResourceGrants() const;
    /// Gives it all to the player.
    GrantResult Execute(LivePlayer& player, Time now, const GrantContext& why) const;
};

/// A table rolled in another way than it says itself, or without outcomes that the player has seen already.
struct LootTableOptions {
    /// Outcomes with a grant of the same subject and amount are out.
    std::span<const Grant> exclude = {};
    int count = 1;
    std::optional<LootTableRollType> rollType = {};
};

/// Rolls a table with the player's own dice, each roll of it under its requirements.
LootTableResult ProcessLootTable(LivePlayer& player, const LootTableComponent& table, Time now,
                                 const LootTableOptions& options = {});
/// The table of a content record; nothing, and a line in the log, for any other record.
std::optional<LootTableResult> ProcessLootTable(LivePlayer& player, int lootTableEtid, Time now,
                                                std::span<const Grant> exclude = {});

/// Deals so many different grants of everything that the table can give. Those to avoid, and second copies, come only
/// once the others run out.
LootTableResult FillFromLootTable(LivePlayer& player, const LootTableComponent& table, int count,
                                  std::span<const Grant> avoid, Time now);
std::optional<LootTableResult> FillFromLootTable(LivePlayer& player, int lootTableEtid, int count,
                                                 std::span<const Grant> avoid, Time now);

/// Everything of one type that the table can give now; with an id, only what is about it. Nothing is rolled.
std::vector<Grant> GetPossibleGrants(const LivePlayer& player, const LootTableComponent& table, GrantType type,
                                     int subjectId, Time now);

} // namespace game
