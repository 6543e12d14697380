#pragma once

#include "state/Commands.h"

namespace game {

/// Marks lessons as complete and grants their rewards. A complete lesson never starts again.
PlayerCommand CreateCompleteFTUEScriptCommand(const std::vector<int>& scriptEtids);
/// Gives the player the counters and flags of a player who has finished all lessons. Does not mark the lessons as
/// complete.
PlayerCommand CreateSkipTutorialCommand(bool preservePracticeMatches);
PlayerCommand CreateCustomFtueVariantSetupCommand();
void AddTutorialCommands(CommandTable& commands);

} // namespace game
