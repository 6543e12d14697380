#include "modes/themed_daily/ThemedDailyRules.h"

#include "content/KnownETs.h"
#include "match/rules/PracticeMatches.h"
#include "platform/core/Dates.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/PuzzleDates.h"

namespace game {

namespace {

/// Name of the flag that stores the number of the match that was settled last, so that each match grants its reward
/// only once.
const std::string settledMatchFlag = "themed_daily_settled";

} // namespace

const ThemedDailyPuzzleComponent& ThemedDailyTuning(const LivePlayer& player) {
    const auto* tuning = FindComponent<ThemedDailyPuzzleComponent>(player, KnownETs::FeatureThemedDailyPuzzle);
    return tuning ? *tuning : ThemedDailyPuzzleComponent::default_instance();
}

const std::string& ThemeOfDay(const ThemedDailyPuzzleComponent& tuning, Time moment) {
    static const std::string noTheme;
    const int count = tuning.theme_cycle_size();
    if (count == 0) return noTheme;
    return tuning.theme_cycle((LocalDayNumber(moment) % count + count) % count);
}

Time NextThemedDailyMatch(const LivePlayer& player, Time now) {
    const std::chrono::hours hour(ThemedDailyTuning(player).daily_unlock_local_hour());
    return FromLocalTime(GetStartOfDay(ToLocalTime(now)) + std::chrono::days(1) + hour);
}

std::string ThemedDifficulty(const ThemedDailyPuzzleConfig& theme, const std::string& difficulty) {
    const std::string themedDifficulty = difficulty + "Themed";
    std::string firstSupported;
    for (const auto& [name, isSupported] : theme.supported_difficulties()) {
        if (!isSupported) continue;
        if (name == themedDifficulty) return themedDifficulty;
        if (firstSupported.empty() || name < firstSupported) firstSupported = name;
    }
    return firstSupported;
}

int ThemedBotDifficulty(const LivePlayer& player, const std::string& league) {
    const auto& cycles = ThemedDailyTuning(player).bot_difficulties_by_league();
    const auto found = cycles.find(league.empty() ? "Default" : league);
    if (found == cycles.end() || found->second.bot_difficulty_cycle().empty()) return KnownETs::BotDifficultyEasy;
    const auto& cycle = found->second.bot_difficulty_cycle();
    return cycle[player.record.themed_daily_puzzle_state().bot_cycle_index() % cycle.size()];
}

bool IsThemedMatchUnsettled(const LivePlayer& player) {
    const auto& matches = player.record.practice_matches();
    const auto match = matches.find(std::string(ThemedDailyMatchId));
    return match != matches.end() && match->second.status() == MatchComplete &&
           GetFlag(player, settledMatchFlag, 0) != player.record.themed_daily_puzzle_state().bot_cycle_index();
}

PlayerCommand CreateBeginThemedDailyMatchCommand() { return Command(BeginThemedDailyMatchCommand()); }
PlayerCommand CreateFinishThemedDailyMatchCommand(bool didWin) {
    FinishThemedDailyMatchCommand payload;
    payload.set_did_win(didWin);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const BeginThemedDailyMatchCommand&, CommandScope& scope) {
    // All themed matches have the same id. Removes the id from the list of completed matches, so that the new match is
    // recorded when it ends.
    auto& completed = *scope.player.record.mutable_recent_matches_completed();
    if (const auto previousMatch = std::ranges::find(completed, ThemedDailyMatchId); previousMatch != completed.end())
        completed.erase(previousMatch);
    auto& state = *scope.player.record.mutable_themed_daily_puzzle_state();
    state.set_bot_cycle_index(state.bot_cycle_index() + 1);
    *state.mutable_next_game_available_at() = ToTimestamp(NextThemedDailyMatch(scope.player, scope.now));
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const FinishThemedDailyMatchCommand& command, CommandScope& scope) {
    if (!IsThemedMatchUnsettled(scope.player)) return OkResult();
    (*scope.player.record.mutable_flags())[settledMatchFlag] =
        scope.player.record.themed_daily_puzzle_state().bot_cycle_index();
    if (!command.did_win()) return OkResult();
    const auto grantResult = ProcessGrants(scope.player, ThemedDailyTuning(scope.player).win_rewards(), scope.now,
                                           scope.CreateContext(GrantContextType::ThemedDailyMatch));
    return OkResult(grantResult.ToCommandResult());
}

void AddThemedDailyCommands(CommandTable& commands) {
    commands.Add<BeginThemedDailyMatchCommand>();
    commands.Add<FinishThemedDailyMatchCommand>();
}

} // namespace game
