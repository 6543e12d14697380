#pragma once

#include "state/Commands.h"

namespace game {

/// Where a journey leads. It is made of an event, so the record does not tell.
struct DuelJourneyGoal {
    int levels = 0;
    std::string bossId, bossName;
};
/// None for a journey of which nothing is known any more. The manager answers.
inline std::function<std::optional<DuelJourneyGoal>(std::int64_t eventId)> FindDuelJourneyGoal = [](std::int64_t) {
    return std::optional<DuelJourneyGoal>();
};

/// Bosses, names and lives of that journey.
const DuelJourneyLocalComponent& DuelJourneyTuning(const LivePlayer& player, std::int64_t eventId);
/// How far the player has come on it; what somebody has who has not begun, if his record is of another one.
DuelJourneyLocalState DuelJourneyOf(const LivePlayer& player, std::int64_t eventId);
/// Of a whole run: hard ones leave a single life.
int DuelJourneyLives(const DuelJourneyLocalState& journey);
/// By which the beaten bosses are counted.
std::string DuelJourneyBossKey(const std::string& bossId, bool isHard);

constexpr auto DuelJourneyBossBadge = "duel_journey_boss_badge"; // a flag: a boss is new in his collection

/// He gives up and begins the same levels from the first one on.
PlayerCommand CreateResetDuelJourneyStateCommand(std::int64_t eventId);
/// The next level, or a life less, or after a draw neither. Who beats the last one has beaten the boss.
PlayerCommand CreateDuelJourneyMatchFinishedCommand(std::int64_t eventId, bool playerWon, bool draw);
PlayerCommand CreateBeginDuelJourneyMatchCommand();
/// Gives all lives back; what it costs is charged beside it.
PlayerCommand CreateDuelJourneyReviveCommand(std::int64_t eventId);
/// Pays a finished journey once; for any other it gives nothing.
PlayerCommand CreateClaimDuelJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& rewards);
PlayerCommand CreateActivateDuelJourneyFtueCommand();
/// Begins the journey once more, harder, for who has had its reward.
PlayerCommand CreateActivateDuelJourneyHardModeCommand(std::int64_t eventId);
/// He has seen that boss, who now has a place in his collection.
PlayerCommand CreateDiscoveredDuelJourneyBossCommand(std::string bossId);
/// Fixes by which lists his levels are drawn.
PlayerCommand CreateDuelJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex);
void AddDuelJourneyCommands(CommandTable& commands);

} // namespace game
