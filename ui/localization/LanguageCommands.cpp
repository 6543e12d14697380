#include "ui/localization/LanguageCommands.h"

#include "platform/core/Log.h"
#include "state/Commands.h"

namespace game {

static const platform::Log languageLog("client.LanguageChangedCommand");

PlayerCommandResult ExecuteCommand(const LanguageChangedCommand&, CommandScope& scope) {
    // The hand-picked boards for a newcomer's first matches depend on the language.
    if (auto& levels = *scope.player.record.mutable_ftue_levels(); !levels.empty()) {
        languageLog.Error("Flushed ftue levels");
        levels.Clear();
    }
    return OkResult();
}

PlayerCommand CreateLanguageChangedCommand() { return Command(LanguageChangedCommand()); }

void AddLanguageCommands(CommandTable& commands) { commands.Add<LanguageChangedCommand>(SavePolicy::Urgent); }

} // namespace game
