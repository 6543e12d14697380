#pragma once

#include "state/Commands.h"

namespace game {

// A tournament in which everybody who misses a round is out. It lies in the player's `survivor_mode_state`.

/// Null as long as the game has no such tournaments.
const SurvivorModeComponent* SurvivorTuning(const LivePlayer& player);
/// Whether one has begun whose prize the player has not had.
bool IsSurvivorRunning(const Player& player);
/// A flag: the coins that brought him back into the round which has not ended yet.
inline const std::string SurvivorComebackPaid = "survivor_comeback_paid";
bool CanEnterSurvivor(const LivePlayer& player, Time now);
/// The first that holds the place; null for none. Places count from 1.
const SurvivorModeRewardTuning*
FindSurvivorReward(const google::protobuf::RepeatedPtrField<SurvivorModeRewardTuning>& rewards, int place);
/// What a tournament pays for that place; nothing for most.
std::vector<Grant> SurvivorPrize(const LivePlayer& player, int place);
/// The last place that is paid.
int LastSurvivorPrize(const LivePlayer& player);
/// The first whose requirements pass; else the first of all.
const SurvivorModeRoundBucketTuning* FindSurvivorBucket(const LivePlayer& player, const SurvivorModeRound& round,
                                                        Time now);
/// Where he ends with so many left, himself among them.
int SurvivorPlace(int remaining, bool hasSurvived);

/// Takes the ticket and begins, with these opponents and their pictures.
PlayerCommand CreateSurvivorModeResetCommand(const std::map<std::int64_t, std::string>& opponents);
PlayerCommand CreateSurvivorModeStartRoundCommand(QuibbletGameState board, int lettersGoal);
/// Ends the round: so many opponents drop out, drawn by lot.
PlayerCommand CreateSurvivorModeEndRoundCommand(int opponentsLost, int letterPoints, int taskPoints);
/// A ranking has begun: from now on it is the last that he knows. For his place in the one before it, from 1 on, he
/// gets what the tournaments give for that, once.
PlayerCommand CreateSurvivorModeLeaderboardCommand(std::int64_t rankingId, int placeInTheLast);
void AddSurvivorCommands(CommandTable& commands);

/// Closes the tournament and pays nothing.
PlayerCommand CreateCloseSurvivorCommand();
/// What pays the place and closes the tournament: together, else it is paid again.
std::vector<PlayerCommand> EndSurvivorTournament(const LivePlayer& player, int place);

} // namespace game
