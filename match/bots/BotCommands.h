#pragma once

#include "state/Commands.h"

namespace client {
struct Match;
}

namespace game {

/// One bot keeps its delay for a while.
PlayerCommand CreateSetBotDelayCommand(std::int64_t botId, int delaySeconds, int ttlSeconds);
PlayerCommand CreateSetBotMatchDifficultyCommand(std::string matchId, int botDifficultyEtid);
PlayerCommand CreateRecordBotMatchCreatedCommand();
void AddBotCommands(CommandTable& commands);

/// The difficulty record that the computer of this match plays by; 0 for the plain one, and against
/// people.
int FindBotDifficulty(const LivePlayer& player, const client::Match& match);
/// Who is as strong as the player, by his rating: the record for a match that begins now. 0 for his first one, which he
/// is to win, and where content has none.
int ChooseEqualBot(const LivePlayer& player);

} // namespace game
