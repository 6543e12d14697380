#include "match/practice/PracticeCommands.h"

#include "app/ExperimentNames.h"
#include "content/KnownETs.h"
#include "match/rules/PracticeMatches.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Resources.h"
#include "state/Tuning.h"

namespace game {

PlayerCommand CreateBeginPracticeMatchCommand(NewPracticeMatch match) {
    BeginPracticeMatchCommand command;
    command.set_type(match.type);
    *command.mutable_match_state() = std::move(match.board);
    command.set_unique_id(std::move(match.id));
    command.set_initial_turn_description(std::move(match.turnDescription));
    command.set_difficulty(std::move(match.difficulty));
    command.set_source(std::move(match.source));
    command.set_rematch_id(std::move(match.rematchOf));
    command.set_event_id(match.eventId);
    command.set_opponent_name(std::move(match.opponent.name));
    command.set_opponent_icon(std::move(match.opponent.icon));
    command.set_bot_difficulty_etid(match.opponent.botDifficultyEtid);
    return Command(std::move(command));
}

PlayerCommand CreateUpdatePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId,
                                               bool advanceTurnCounter, std::string moveDescription) {
    UpdatePracticeMatchCommand command;
    *command.mutable_match_state() = std::move(matchState);
    command.set_unique_id(std::move(uniqueId));
    command.set_advance_turn_counter(advanceTurnCounter);
    command.set_move_description(std::move(moveDescription));
    return Command(std::move(command));
}

PlayerCommand CreateCompletePracticeMatchCommand(QuibbletGameState matchState, std::string uniqueId, bool didResign,
                                                 std::string completeDescription) {
    CompletePracticeMatchCommand command;
    *command.mutable_match_state() = std::move(matchState);
    command.set_unique_id(std::move(uniqueId));
    command.set_did_resign(didResign);
    command.set_complete_description(std::move(completeDescription));
    return Command(std::move(command));
}

PlayerCommand CreateClearRecentPracticeMatchesCommand() { return Command(ClearRecentPracticeMatchesCommand()); }
PlayerCommand CreateCompleteMiniMatchCommand() { return Command(CompleteMiniMatchCommand()); }

static PlayerCommandResult ExecuteCommand(const BeginPracticeMatchCommand& command, CommandScope& scope) {
    BeginPracticeMatch(scope.player.record, command, scope.now);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const UpdatePracticeMatchCommand& command, CommandScope& scope) {
    UpdatePracticeMatch(scope.player.record, command, scope.now);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const CompletePracticeMatchCommand& command, CommandScope& scope) {
    if (!CompletePracticeMatch(scope.player.record, command, scope.now)) return ErrorResult("There is no such match");
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const ClearRecentPracticeMatchesCommand&, CommandScope& scope) {
    ClearRecentPracticeMatches(scope.player.record);
    return OkResult();
}

static PlayerCommandResult ExecuteCommand(const CompleteMiniMatchCommand&, CommandScope& scope) {
    if (GetCounterValue(scope.player, "MiniMatchesCompleted") == 0)
        GrantResource(scope.player, KnownETs::Coins, Tuning(scope.player).mini_match_coin_reward(), scope.now,
                      scope.CreateContext(GrantContextType::MatchCompleteReward));
    CompleteMiniMatch(scope.player.record, GetExperimentVariant(scope.player, client::ExperimentNames::MiniFTUEBoard));
    return OkResult();
}

void AddPracticeCommands(CommandTable& commands) {
    commands.Add<BeginPracticeMatchCommand>();
    commands.Add<ClearRecentPracticeMatchesCommand>();
    commands.Add<CompleteMiniMatchCommand>();
    commands.Add<CompletePracticeMatchCommand>();
    commands.Add<UpdatePracticeMatchCommand>();
}

} // namespace game
