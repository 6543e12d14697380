#pragma once

#include "state/Commands.h"

namespace game {

/// A journey's length and boss. Both come from the event, not from the player's record.
struct DuelJourneyGoal {
    int levels = 0;
    std::string bossId, bossName;
};
/// Returns a journey's length and boss; nullopt if the journey is no longer known.
inline std::function<std::optional<DuelJourneyGoal>(std::int64_t eventId)> FindDuelJourneyGoal = [](std::int64_t) {
    return std::optional<DuelJourneyGoal>();
};

/// Returns the content's settings for the journey: its bosses, bot names and number of lives.
const DuelJourneyLocalComponent& DuelJourneyTuning(const LivePlayer& player, std::int64_t eventId);
/// Returns the player's state on the journey; a fresh state if the player has not begun it.
DuelJourneyLocalState DuelJourneyOf(const LivePlayer& player, std::int64_t eventId);
/// Returns the number of lives with which the journey starts. In hard mode it is 1.
int MaxDuelJourneyLives(const DuelJourneyLocalState& journey);
/// Returns the key under which the player's victories over the boss are counted.
std::string DuelJourneyBossKey(const std::string& bossId, bool isHard);

/// Name of the flag for the badge on the boss collection.
constexpr auto DuelJourneyBossBadge = "duel_journey_boss_badge";

/// Restarts the journey at its first level with all lives.
PlayerCommand CreateResetDuelJourneyStateCommand(std::int64_t eventId);
/// Creates a command that records the result of a journey match. A win advances the player to the next level, a loss
/// costs a life, and a draw changes nothing.
PlayerCommand CreateDuelJourneyMatchFinishedCommand(std::int64_t eventId, bool playerWon, bool draw);
PlayerCommand CreateBeginDuelJourneyMatchCommand();
/// Restores all lives. The caller charges the price with a separate command.
PlayerCommand CreateDuelJourneyReviveCommand(std::int64_t eventId);
/// Grants the rewards of a finished journey. If they were already claimed or the journey is not finished, grants
/// nothing.
PlayerCommand CreateClaimDuelJourneyRewardsCommand(std::int64_t eventId, const std::vector<Grant>& rewards);
PlayerCommand CreateActivateDuelJourneyFtueCommand();
/// Restarts the journey in hard mode. The reward of the normal mode must already be claimed.
PlayerCommand CreateActivateDuelJourneyHardModeCommand(std::int64_t eventId);
/// Adds the boss to the player's collection of bosses, as not yet beaten.
PlayerCommand CreateDiscoveredDuelJourneyBossCommand(std::string bossId);
/// Stores the index of the level rules from which the levels are generated, so that the levels do not change later.
PlayerCommand CreateDuelJourneySetConfigIndexCommand(std::int64_t eventId, int configIndex);
void AddDuelJourneyCommands(CommandTable& commands);

} // namespace game
