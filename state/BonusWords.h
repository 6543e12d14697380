#pragma once

#include "state/LivePlayer.h"

namespace game {

// Rewards for bonus words. A reward depends on the length of the word.

/// The reward that the player would get now for the bonus words found on a level. The flags show whether the number of
/// these words has reached or exceeded a limit.
struct BonusWordGrantResult {
    std::optional<game::Grant> Grant;
    bool AtLevelCap = false, ExceededLevelCap = false;
    bool AtDailyCap = false, ExceededDailyCap = false;
};
BonusWordGrantResult PeekBonusWordGrant(const LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// Returns the reward for the bonus words found on a level, and counts these words towards the limit. Does not give the
/// reward to the player.
std::optional<Grant> GetBonusWordGrant(LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// Returns the reward for the length of the word. If there is none for this length, returns the reward for the next
/// shorter length; null if there is none either.
const WordGrant* GetWordGrant(const google::protobuf::RepeatedPtrField<WordGrant>& grants, const std::string& word);

} // namespace game
