#include "tutorial/TutorialCommands.h"

#include "analytics/Stats.h"
#include "content/KnownETs.h"
#include "platform/core/Log.h"
#include "services/reporting/AdjustManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"

namespace game {

namespace {

const platform::Log completeLog("game.CompleteFTUEScriptCommand");

constexpr int skippedMatches = 3;

} // namespace

PlayerCommand CreateCompleteFTUEScriptCommand(const std::vector<int>& scriptEtids) {
    CompleteFTUEScriptCommand payload;
    payload.mutable_entity_template_ids()->Assign(scriptEtids.begin(), scriptEtids.end());
    return Command(std::move(payload));
}
PlayerCommand CreateSkipTutorialCommand(bool preservePracticeMatches) {
    SkipTutorialCommand payload;
    payload.set_preserve_practice_matches(preservePracticeMatches);
    return Command(std::move(payload));
}
PlayerCommand CreateCustomFtueVariantSetupCommand() { return Command(CustomFtueVariantSetupCommand()); }

PlayerCommandResult ExecuteCommand(const CompleteFTUEScriptCommand& command, CommandScope& scope) {
    for (const int etid : command.entity_template_ids()) {
        const auto* record = scope.player.Templates().GetEntityTemplateById(etid);
        if (!record) return ErrorResult(fmt::format("Unknown entity template: {}", etid));
        if (!FindComponent<UxScriptComponent>(record))
            return ErrorResult(fmt::format("Entity template wasn't a ux script {}", etid));
    }
    for (const int etid : command.entity_template_ids()) {
        if (IsUXScriptComplete(scope.player, etid)) {
            completeLog.Warn("Duplicate complete fcor ftue script {}", etid);
            continue;
        }
        MarkUXScriptComplete(scope.player, etid);
        ProcessGrants(scope.player, FindComponent<UxScriptComponent>(scope.player, etid)->completion_grants(),
                      scope.now, scope.CreateContext(GrantContextType::FTUE));
        if (etid == KnownETs::TutorialEndScript) client::LogMilestoneOnce(client::StatsAction::tutorial_complete);
    }
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const SkipTutorialCommand& command, CommandScope& scope) {
    auto& record = scope.player.record;
    record.set_bot_match_create_count(1);
    if (CountStartedMatches(scope.player) < Newcomer::MatchesOnFirstBoards)
        SetCounter(scope.player, Counter_MatchesStarted, Newcomer::MatchesOnFirstBoards);
    for (const auto* counter : {"EasyMatchesStarted", "MediumMatchesStarted", "HardMatchesStarted"})
        IncrementCounter(scope.player, counter, skippedMatches);
    if (!command.preserve_practice_matches()) record.clear_practice_matches();
    record.clear_ftue_levels();
    for (const auto* flag : {Flag_FTUEComplete, Flag_PowerupBarVisible, Flag_PowerupBarQuantityVisible})
        (*record.mutable_flags())[flag] = 1;
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const CustomFtueVariantSetupCommand&, CommandScope& scope) {
    const int variant = GetExperimentVariant(scope.player, ExperimentNames::Ftue);
    if (variant == 3 || variant == 5) IncrementCounter(scope.player, Counter_MatchesStarted, skippedMatches);
    return OkResult();
}

void AddTutorialCommands(CommandTable& commands) {
    commands.Add<CompleteFTUEScriptCommand>();
    commands.Add<SkipTutorialCommand>();
    commands.Add<CustomFtueVariantSetupCommand>();
}

} // namespace game
