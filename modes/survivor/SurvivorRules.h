#pragma once

#include "state/Commands.h"

namespace game {

// A tournament of several rounds. Players who miss a round's goal are eliminated. The player's record stores the
// tournament in `survivor_mode_state`.

/// Returns the settings of tournaments; null if the content has none.
const SurvivorModeComponent* SurvivorTuning(const LivePlayer& player);
/// Whether a tournament is running: the player has entered it, and its result is not recorded yet.
bool IsSurvivorRunning(const Player& player);
/// The name of the flag that stores how many coins the player has paid to re-enter the current round.
inline const std::string SurvivorBuyBackCostFlag = "survivor_comeback_paid";
bool CanEnterSurvivor(const LivePlayer& player, Time now);
/// Returns the first reward whose range includes the place, counted from 1; null if there is none.
const SurvivorModeRewardTuning*
FindSurvivorReward(const google::protobuf::RepeatedPtrField<SurvivorModeRewardTuning>& rewards, int place);
/// Returns the prize for a place. Most places have none.
std::vector<Grant> SurvivorPrize(const LivePlayer& player, int place);
/// Returns the last place with a prize.
int LastSurvivorPrizePlace(const LivePlayer& player);
/// Returns the settings of the round for this player; null if the round has none.
const SurvivorModeRoundBucketTuning* FindSurvivorBucket(const LivePlayer& player, const SurvivorModeRound& round,
                                                        Time now);
/// Returns the player's place in the tournament. `remaining` is the number of players left, including the player.
int SurvivorPlace(int remaining, bool hasSurvived);

/// Spends a ticket and starts a tournament. `opponents` maps the ids of the bots to their avatars.
PlayerCommand CreateSurvivorModeResetCommand(const std::map<std::int64_t, std::string>& opponents);
PlayerCommand CreateSurvivorModeStartRoundCommand(QuibbletGameState board, int lettersGoal);
/// Creates a command that ends the round and eliminates `opponentsLost` random opponents.
PlayerCommand CreateSurvivorModeEndRoundCommand(int opponentsLost, int letterPoints, int taskPoints);
/// Creates a command that switches to a new ranking and grants the reward for the previous one. `previousPlace` is the
/// player's place there, from 1; -1 if the player had none.
PlayerCommand CreateSurvivorModeLeaderboardCommand(std::int64_t rankingId, int previousPlace);
void AddSurvivorCommands(CommandTable& commands);

/// Creates a command that ends the tournament without granting a prize.
PlayerCommand CreateCloseSurvivorCommand();
/// Creates the commands that end the tournament and grant the prize for this place. Execute them with
/// EnqueueTogether(), or the prize may be granted twice.
std::vector<PlayerCommand> CreateEndSurvivorCommands(const LivePlayer& player, int place);

} // namespace game
