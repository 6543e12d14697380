#include "ui/localization/LanguageCommands.h"

#include "platform/core/Log.h"
#include "state/Commands.h"

namespace game {

static const platform::Log languageLog("client.LanguageChangedCommand");

PlayerCommandResult ExecuteCommand(const LanguageChangedCommand&, CommandScope& scope) {
    // Clears the boards for new players, since they depend on the language. An empty list is filled again later.
    if (auto& levels = *scope.player.record.mutable_ftue_levels(); !levels.empty()) {
        languageLog.Error("Flushed ftue levels");
        levels.Clear();
    }
    return OkResult();
}

PlayerCommand CreateLanguageChangedCommand() { return Command(LanguageChangedCommand()); }

void AddLanguageCommands(CommandTable& commands) { commands.Add<LanguageChangedCommand>(SavePolicy::Urgent); }

} // namespace game
