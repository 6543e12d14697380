#pragma once

#include "state/Commands.h"

namespace client {
struct Match;
}

namespace game {

/// Sets how long this bot waits before it replies. The delay applies for `ttlSeconds`.
PlayerCommand CreateSetBotDelayCommand(std::int64_t botId, int delaySeconds, int ttlSeconds);
PlayerCommand CreateSetBotMatchDifficultyCommand(std::string matchId, int botDifficultyEtid);
PlayerCommand CreateRecordBotMatchCreatedCommand();
void AddBotCommands(CommandTable& commands);

/// Returns the id of the difficulty record for the bot in this match; 0 for the default bot, and if the opponent is
/// human.
int FindBotDifficulty(const LivePlayer& player, const client::Match& match);
/// Returns the id of the difficulty record for a bot as strong as the player; 0 if the player has not completed a match
/// yet.
int ChooseBotByRating(const LivePlayer& player);

} // namespace game
