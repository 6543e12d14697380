#pragma once

#include "state/LivePlayer.h"

namespace game {

// Rewards for bonus words, by word length. There is a limit per level, and one per time window for all levels.

/// The reward that a level's bonus words would give now, and the limits that they reach.
struct BonusWordGrantResult {
    std::optional<game::Grant> Grant;
    bool AtLevelCap = false, ExceededLevelCap = false;
    bool AtDailyCap = false, ExceededDailyCap = false;
};
BonusWordGrantResult PeekBonusWordGrant(const LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// Returns the reward and counts its words towards the limits. The caller gives the grant to the player.
std::optional<Grant> GetBonusWordGrant(LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// Returns the entry with the greatest length up to that of the word; null if all are longer.
const WordGrant* GetWordGrant(const google::protobuf::RepeatedPtrField<WordGrant>& grants, const std::string& word);

} // namespace game
