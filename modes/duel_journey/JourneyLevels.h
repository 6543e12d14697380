#pragma once

#include "modes/duel_journey/DuelJourneyEvent.h"

namespace client {

/// One duel of the journey.
struct JourneyLevel {
    std::string boardDifficulty;
    int botDifficultyEtid = 0;
    std::string opponentName, opponentIcon; // icon: the name of one of the game's avatars
    bool operator==(const JourneyLevel&) const = default;
};

/// The names and pictures from which opponents are picked at random, and the boss.
struct JourneyOpponents {
    const google::protobuf::RepeatedPtrField<std::string>* names = nullptr;
    std::vector<std::string> icons;
    game::DuelJourneyLocalComponent::Character boss;
    int bossDifficultyEtid = 0; // 0 for the difficulty that the event sets
};

/// Picks the levels at random, the same on each device for the same event and opponents. The boss comes last.
std::vector<JourneyLevel> DrawLevels(const DuelJourneyEvent& event, const DuelJourneyConfiguration::Lists& lists,
                                     const JourneyOpponents& opponents);
/// Makes all opponents hard; with `areVeryHard`, the last ones very hard.
void MakeHard(std::vector<JourneyLevel>& levels, bool areVeryHard);
/// Returns the price of a revive in coins.
int ReviveCostOf(const DuelJourneyConfiguration& config, int levelsLeft);

} // namespace client
