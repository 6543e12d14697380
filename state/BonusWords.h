#pragma once

#include "state/LivePlayer.h"

namespace game {

// Bonus words pay by their length: only so many of a level, and only so many in a while over all levels.

/// What the bonus words of a level would pay now, and which limits say so.
struct BonusWordGrantResult {
    std::optional<game::Grant> Grant;
    bool AtLevelCap = false, ExceededLevelCap = false;
    bool AtDailyCap = false, ExceededDailyCap = false;
};
BonusWordGrantResult PeekBonusWordGrant(const LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// What the bonus words bring, which count as paid from now on. The caller gives the grant to the player.
std::optional<Grant> GetBonusWordGrant(LivePlayer& player, const WordLevelPersistentState& level, Time now);

/// The entry for the longest word that is no longer than this one; null when all are longer.
const WordGrant* GetWordGrant(const google::protobuf::RepeatedPtrField<WordGrant>& grants, const std::string& word);

} // namespace game
