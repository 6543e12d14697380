#pragma once

#include "modes/duel_journey/DuelJourneyEvent.h"

namespace client {

/// One duel of the journey.
struct JourneyLevel {
    std::string boardDifficulty;
    int botDifficultyEtid = 0;
    std::string opponentName, opponentIcon; // opponentIcon: the name of one of the game's avatars
    bool operator==(const JourneyLevel&) const = default;
};

/// The names and pictures from which opponents are picked at random, and the boss.
struct JourneyOpponents {
    const google::protobuf::RepeatedPtrField<std::string>* names = nullptr;
    std::vector<std::string> icons;
    game::DuelJourneyLocalComponent::Character boss;
    int bossDifficultyEtid = 0; // 0 uses the difficulty from the event's configuration
};

/// Generates the levels at random, with the boss last. The same event and opponents give the same levels on each
/// device.
std::vector<JourneyLevel> GenerateJourneyLevels(const DuelJourneyEvent& event,
                                                const DuelJourneyConfiguration::LevelRules& rules,
                                                const JourneyOpponents& opponents);
/// Makes all opponents hard. With `endsVeryHard`, makes the opponents of the last 30 percent of the levels very hard
/// instead.
void MakeOpponentsHard(std::vector<JourneyLevel>& levels, bool endsVeryHard);
/// Returns the price of a revive in coins.
int ReviveCostOf(const DuelJourneyConfiguration& config, int levelsLeft);

} // namespace client
