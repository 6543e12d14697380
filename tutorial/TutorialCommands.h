#pragma once

#include "state/Commands.h"

namespace game {

/// Creates a command that marks lessons as complete and gives their rewards. A complete lesson does not start again.
PlayerCommand CreateCompleteFTUEScriptCommand(const std::vector<int>& scriptEtids);
/// Creates a command that ends the tutorials for new players. It also deletes all practice matches, unless
/// `preservePracticeMatches` is true.
PlayerCommand CreateSkipTutorialCommand(bool preservePracticeMatches);
PlayerCommand CreateCustomFtueVariantSetupCommand();
void AddTutorialCommands(CommandTable& commands);

} // namespace game
