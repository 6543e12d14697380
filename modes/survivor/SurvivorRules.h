#pragma once

#include "state/Commands.h"

namespace game {

// A tournament in which players who miss a round's goal are out. Its state is `survivor_mode_state`.

/// Returns null if the content has no tournaments.
const SurvivorModeComponent* SurvivorTuning(const LivePlayer& player);
/// Whether a tournament has begun and its prize is not yet granted.
bool IsSurvivorRunning(const Player& player);
/// A flag with the coins paid to re-enter the round in progress.
inline const std::string SurvivorBuyBackCostFlag = "survivor_comeback_paid";
bool CanEnterSurvivor(const LivePlayer& player, Time now);
/// Returns the first reward whose range includes the place, counted from 1; null if there is none.
const SurvivorModeRewardTuning*
FindSurvivorReward(const google::protobuf::RepeatedPtrField<SurvivorModeRewardTuning>& rewards, int place);
/// Returns the prize for a place; empty for most places.
std::vector<Grant> SurvivorPrize(const LivePlayer& player, int place);
/// Returns the last place with a prize.
int LastSurvivorPrizePlace(const LivePlayer& player);
/// Returns the first bucket whose requirements the player meets, else the first of all; null if there are none.
const SurvivorModeRoundBucketTuning* FindSurvivorBucket(const LivePlayer& player, const SurvivorModeRound& round,
                                                        Time now);
/// Returns the player's final place if `remaining` players are left, the player included.
int SurvivorPlace(int remaining, bool hasSurvived);

/// Spends a ticket and starts a tournament. `opponents` maps ids to avatars.
PlayerCommand CreateSurvivorModeResetCommand(const std::map<std::int64_t, std::string>& opponents);
PlayerCommand CreateSurvivorModeStartRoundCommand(QuibbletGameState board, int lettersGoal);
/// Ends the round and eliminates random opponents.
PlayerCommand CreateSurvivorModeEndRoundCommand(int opponentsLost, int letterPoints, int taskPoints);
/// Stores the id of the new ranking and grants the reward for the last one, once. `placeInTheLast` counts from 1.
PlayerCommand CreateSurvivorModeLeaderboardCommand(std::int64_t rankingId, int placeInTheLast);
void AddSurvivorCommands(CommandTable& commands);

/// Ends the tournament without a prize.
PlayerCommand CreateCloseSurvivorCommand();
/// Returns the commands that grant the prize and close the tournament. Run them together, or the prize may be granted
/// twice.
std::vector<PlayerCommand> CreateEndSurvivorCommands(const LivePlayer& player, int place);

} // namespace game
