#pragma once

#include "state/Commands.h"

namespace game {

/// Lessons that are over never come again, and pay what they promise.
PlayerCommand CreateCompleteFTUEScriptCommand(const std::vector<int>& scriptEtids);
/// Puts the player where somebody is who has finished all lessons. It completes none of them.
PlayerCommand CreateSkipTutorialCommand(bool preservePracticeMatches);
PlayerCommand CreateCustomFtueVariantSetupCommand();
void AddTutorialCommands(CommandTable& commands);

} // namespace game
