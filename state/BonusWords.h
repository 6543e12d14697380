#pragma once

#include "state/LivePlayer.h"

namespace game {

// Rewards for bonus words, which depend on the length of the word. The number of rewarded words is limited per level,
// and per time window for all levels together.

/// The reward that the player would get now for the bonus words found on a level. The flags show whether the number of
/// these words has reached or exceeded a limit.
struct BonusWordGrantResult {
    std::optional<game::Grant> Grant;
    bool AtLevelCap = false, ExceededLevelCap = false;
    bool AtDailyCap = false, ExceededDailyCap = false;
};
BonusWordGrantResult PeekBonusWordGrant(const LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// Returns the reward for the level's bonus words and counts these words towards the limits. Does not give the reward:
/// the caller has to do that.
std::optional<Grant> GetBonusWordGrant(LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// Returns the reward for a word of this length. If the list has no entry for the length, returns that of the next
/// shorter length. Returns null if all entries are for longer words.
const WordGrant* GetWordGrant(const google::protobuf::RepeatedPtrField<WordGrant>& grants, const std::string& word);

} // namespace game
