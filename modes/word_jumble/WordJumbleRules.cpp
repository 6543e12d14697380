#include "modes/word_jumble/WordJumbleRules.h"

#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/PuzzleDates.h"
#include "state/ReplacedRuns.h"
#include "state/Resources.h"

namespace game {

namespace {

using std::chrono::days;

constexpr int maxTiles = 64;

constexpr auto weekBackupKey = "word_jumble";
/// Returns the number of the week that begins at `start`, a Monday at midnight in local time. The number is the same in
/// all time zones.
std::int64_t WeekNumber(Time start) {
    return std::chrono::floor<std::chrono::weeks>(start + days(1) - platform::UnixEpoch).count();
}

/// Returns the state of the current week in the player's record. If the record contains another week, backs that week
/// up and replaces it.
WordJumbleState& UpdateWeek(CommandScope& scope) {
    Player& player = scope.player.record;
    auto week = WordJumbleWeek(player, scope.now);
    auto& storedWeek = *player.mutable_word_jumble_state();
    const auto storedWeekNumber = WeekNumber(ToTime(storedWeek.started_at())),
               currentWeekNumber = WeekNumber(ToTime(week.started_at()));
    if (storedWeek.has_started_at() && storedWeekNumber != currentWeekNumber) {
        WordJumbleState unusedBackup;
        RestoreRun(player, weekBackupKey, currentWeekNumber, unusedBackup);
        BackUpRun(player, weekBackupKey, storedWeekNumber, storedWeek, scope.now);
    }
    return storedWeek = std::move(week);
}

std::string& GetOrAddEntry(google::protobuf::RepeatedPtrField<std::string>& texts, int index) {
    while (texts.size() <= index) texts.Add();
    return texts[index];
}

void Charge(CommandScope& scope, int cost, GrantContextType reason) {
    if (cost > 0) GrantResource(scope.player, KnownETs::Coins, -cost, scope.now, scope.CreateContext(reason));
}

} // namespace

Time WordJumbleWeekStart(Time now) {
    return FromLocalTime(GetPreviousInstanceOfDayOfWeek(ToLocalTime(now), std::chrono::Monday));
}

int WordJumbleRound(Time now) {
    const auto round = std::chrono::floor<days>(now - WordJumbleWeekStart(now)).count();
    // A week in which daylight saving time ends is an hour longer than seven days. In that hour, the result would be
    // one too high.
    return std::min(int(round), jumblePhraseRound);
}

Time NextWordJumbleRound(Time now) { return NextLocalMidnight(now); }

const WordJumbleComponent& WordJumbleTuning(const LivePlayer& player) {
    const auto* tuning = FindComponent<WordJumbleComponent>(player, KnownETs::FeatureWordJumble);
    return tuning ? *tuning : WordJumbleComponent::default_instance();
}

WordJumbleState WordJumbleWeek(const Player& player, Time now) {
    const Time start = WordJumbleWeekStart(now);
    const auto& storedWeek = player.word_jumble_state();
    if (player.has_word_jumble_state() && WeekNumber(ToTime(storedWeek.started_at())) == WeekNumber(start))
        return storedWeek;
    WordJumbleState newWeek;
    if (FindReplacedRun(player, weekBackupKey, WeekNumber(start), newWeek)) return newWeek;
    *newWeek.mutable_started_at() = ToTimestamp(start);
    if (player.has_word_jumble_state()) newWeek.set_puzzle_index(storedWeek.puzzle_index() + 1);
    return newWeek;
}

PlayerCommand CreateWordJumbleStartCommand() { return Command(WordJumbleStartCommand()); }
PlayerCommand CreateWordJumbleSetLetterCommand(std::string letter, int index) {
    WordJumbleSetLetterCommand payload;
    payload.set_letter(std::move(letter));
    payload.set_index(index);
    return Command(std::move(payload));
}
PlayerCommand CreateWordJumbleHintCommand(int index, std::string letter, int cost) {
    WordJumbleHintCommand payload;
    payload.set_index(index);
    payload.set_letter(std::move(letter));
    payload.set_cost(cost);
    return Command(std::move(payload));
}
PlayerCommand CreateWordJumbleRevealCommand(int index, int cost) {
    WordJumbleRevealCommand payload;
    payload.set_index(index);
    payload.set_cost(cost);
    return Command(std::move(payload));
}
PlayerCommand CreateWordJumbleRoundCompleteCommand() { return Command(WordJumbleRoundCompleteCommand()); }

PlayerCommandResult ExecuteCommand(const WordJumbleStartCommand&, CommandScope& scope) {
    auto& week = UpdateWeek(scope);
    const int round = WordJumbleRound(scope.now);
    if (week.last_started_round_index() == round) return OkResult();
    week.set_last_started_round_index(round);
    week.clear_letters_entered();
    week.clear_hints();
    week.clear_revealed_indices();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordJumbleSetLetterCommand& command, CommandScope& scope) {
    if (command.index() < 0 || command.index() >= maxTiles) return ErrorResult("There is no such tile");
    GetOrAddEntry(*scope.player.record.mutable_word_jumble_state()->mutable_letters_entered(), command.index()) =
        command.letter();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordJumbleHintCommand& command, CommandScope& scope) {
    if (command.index() < 0 || command.index() >= maxTiles) return ErrorResult("There is no such tile");
    Charge(scope, command.cost(), GrantContextType::WordJumbleHint);
    GetOrAddEntry(*scope.player.record.mutable_word_jumble_state()->mutable_hints(), command.index()) =
        command.letter();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordJumbleRevealCommand& command, CommandScope& scope) {
    Charge(scope, command.cost(), GrantContextType::WordJumbleReveal);
    scope.player.record.mutable_word_jumble_state()->add_revealed_indices(command.index());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordJumbleRoundCompleteCommand&, CommandScope& scope) {
    auto& week = *scope.player.record.mutable_word_jumble_state();
    const int round = week.last_started_round_index();
    if (IsJumbleRoundCompleted(week, round)) return OkResult(GenericGrantsCommandResult());
    week.add_completed_rounds(round);
    const auto& tuning = WordJumbleTuning(scope.player);
    const auto grantResult =
        ProcessGrants(scope.player, round == jumblePhraseRound ? tuning.puzzle_rewards() : tuning.round_rewards(),
                      scope.now, scope.CreateContext(GrantContextType::WordJumbleRound));
    return OkResult(grantResult.ToCommandResult());
}

void AddWordJumbleCommands(CommandTable& commands) {
    commands.Add<WordJumbleHintCommand>();
    commands.Add<WordJumbleRevealCommand>();
    commands.Add<WordJumbleRoundCompleteCommand>();
    commands.Add<WordJumbleSetLetterCommand>(SavePolicy::Deferred);
    MarkPlayerAction<WordJumbleSetLetterCommand>();
    commands.Add<WordJumbleStartCommand>();
    MarkAutomatic<WordJumbleStartCommand>();
}

} // namespace game
