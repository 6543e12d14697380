#pragma once

#include "modes/duel_journey/DuelJourneyEvent.h"

namespace client {

/// One duel on the way.
struct JourneyLevel {
    std::string boardDifficulty;
    int botDifficultyEtid = 0;
    std::string opponentName, opponentIcon; // the name of one of the game's avatars
    bool operator==(const JourneyLevel&) const = default;
};

/// Who can be met.
struct JourneyOpponents {
    const google::protobuf::RepeatedPtrField<std::string>* names = nullptr;
    std::vector<std::string> icons;
    game::DuelJourneyLocalComponent::Character boss;
    int bossDifficultyEtid = 0; // 0: as the event says
};

/// The same journey for the same event and opponents, on each device. The boss comes last.
std::vector<JourneyLevel> DrawLevels(const DuelJourneyEvent& event, const DuelJourneyConfiguration::Lists& lists,
                                     const JourneyOpponents& opponents);
/// Who has beaten them all meets them once more, and they know it. With `areVeryHard` the last ones even better.
void MakeHard(std::vector<JourneyLevel>& levels, bool areVeryHard);
/// Coins, with so many levels left.
int ReviveCostOf(const DuelJourneyConfiguration& config, int levelsLeft);

} // namespace client
