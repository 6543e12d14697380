#include "modes/wordly/WordlyCommands.h"

#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "modes/wordly/WordlyRules.h"
#include "platform/core/Dates.h"
#include "state/Flags.h"
#include "state/PlayerActions.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"

namespace game {

namespace {

const std::string streakName = "wordly";
// The streak ends at the second midnight after the last word that was found. So the player must find a word every day.
constexpr int streakDays = 2;

template <class Payload> Payload MakeWordPayload(int boardEtid, int dateOffset) {
    Payload payload;
    payload.set_game_board_etid(boardEtid);
    payload.set_key(dateOffset);
    return payload;
}

WordlyBoardState* FindBoard(Player& player, int boardEtid) {
    const auto board = player.mutable_wordly_board_states()->find(boardEtid);
    return board == player.mutable_wordly_board_states()->end() ? nullptr : &board->second;
}

/// Returns the player's progress with the word that a command refers to, or an error message.
template <class Payload>
std::expected<WordlyBoardWordState*, std::string> FindWord(const Payload& command, Player& player) {
    auto* board = FindBoard(player, command.game_board_etid());
    if (!board) return std::unexpected(fmt::format("No BoardState for {}", command.game_board_etid()));
    const auto word = board->mutable_board_word_states()->find(command.key());
    if (word == board->mutable_board_word_states()->end())
        return std::unexpected(
            fmt::format("No BoardWordState for {} Key {}", command.game_board_etid(), command.key()));
    return &word->second;
}

/// Records when the player last used this mode. After five days without it, the notifications about new words stop.
void RecordInteraction(CommandScope& scope) {
    SetTimer(scope.player, "wordly_interact", std::int64_t(platform::ToUnixTime(scope.now)));
}

/// Stops the word's timer if it is running, and adds the elapsed time to the play time.
void StopClock(WordlyBoardWordState& word, Time now) {
    if (!word.is_timing()) return;
    const auto played = std::chrono::duration_cast<std::chrono::milliseconds>(now - ToTime(word.last_start_time()));
    word.set_play_time_ms(int(std::clamp<std::int64_t>(word.play_time_ms() + std::max<std::int64_t>(played.count(), 0),
                                                       0, std::numeric_limits<int>::max())));
    word.set_is_timing(false);
}

void ExtendStreak(Player& player, Time now) {
    const Time local = ToLocalTime(now) + std::chrono::days(streakDays);
    *player.mutable_wordly_streak_state()->mutable_streak_expires_after() =
        FromDateTime(platform::GetStartOfDay(local), DateType_Local);
    RecordStreakDay(player, streakName, now);
}

void CountForStreak(CommandScope& scope, int boardEtid, bool correct) {
    const auto* board = FindComponent<WordlyGameBoardComponent>(scope.player, boardEtid);
    if (!board || board->has_random() || !IsWordlyStreakEnabled(scope.player, scope.now)) return;
    Player& record = scope.player.record;
    if (!record.has_wordly_streak_state())
        record.mutable_wordly_streak_state()->set_current_streak(
            FindBoard(record, boardEtid)->board_stats().win_streak());
    auto& streak = *record.mutable_wordly_streak_state();
    if (correct) {
        streak.set_current_streak(streak.current_streak() + 1);
        ExtendStreak(record, scope.now);
    } else {
        streak.set_prev_streak(streak.current_streak());
        streak.set_current_streak(0);
    }
}

void LogStats(WordlyBoardStats& stats, const WordlyLogBoardStatsCommand& command, std::optional<int> streak) {
    stats.set_words_played(stats.words_played() + 1);
    if (!command.completed()) {
        stats.set_win_streak(streak.value_or(0));
        return;
    }
    stats.set_words_completed(stats.words_completed() + 1);
    stats.set_win_streak(streak.value_or(stats.win_streak() + 1));
    stats.set_win_streak_best(std::max(stats.win_streak(), stats.win_streak_best()));

    auto& counts = *stats.mutable_completed_guess_counts();
    const int countIndex = std::max(command.num_guesses(), 1) - 1;
    while (counts.size() <= countIndex) counts.Add(0);
    ++counts[countIndex];

    const std::int64_t totalSeconds = std::int64_t(stats.play_time_avg()) * (stats.words_played() - 1);
    stats.set_play_time_avg(int((command.play_time_seconds() + totalSeconds) / stats.words_played()));
    stats.set_play_time_best(stats.words_completed() == 1
                                 ? command.play_time_seconds()
                                 : std::min(command.play_time_seconds(), stats.play_time_best()));
}

} // namespace

PlayerCommand CreateWordlyStartBoardCommand(int boardEtid, std::string word, int dateOffset, int easyIndex) {
    auto payload = MakeWordPayload<WordlyStartBoardCommand>(boardEtid, dateOffset);
    payload.set_word(std::move(word));
    payload.set_last_easy_index(easyIndex);
    return Command(std::move(payload));
}
PlayerCommand CreateWordlySubmitWordCommand(int boardEtid, std::string guess, int dateOffset) {
    auto payload = MakeWordPayload<WordlySubmitWordCommand>(boardEtid, dateOffset);
    payload.set_word(std::move(guess));
    return Command(std::move(payload));
}
PlayerCommand CreateWordlyRestartBoardCommand(int boardEtid, int dateOffset) {
    return Command(MakeWordPayload<WordlyRestartBoardCommand>(boardEtid, dateOffset));
}
PlayerCommand CreateWordlyBoardEnterCommand(int boardEtid, int dateOffset) {
    return Command(MakeWordPayload<WordlyBoardEnterCommand>(boardEtid, dateOffset));
}
PlayerCommand CreateWordlyBoardExitCommand(int boardEtid, int dateOffset) {
    return Command(MakeWordPayload<WordlyBoardExitCommand>(boardEtid, dateOffset));
}
PlayerCommand CreateWordlyBoardFinishedCommand(int boardEtid, int dateOffset, bool correct) {
    auto payload = MakeWordPayload<WordlyBoardFinishedCommand>(boardEtid, dateOffset);
    payload.set_correct(correct);
    return Command(std::move(payload));
}
PlayerCommand CreateWordlyLogBoardStatsCommand(int boardEtid, bool completed, int numGuesses, int playTimeSeconds) {
    WordlyLogBoardStatsCommand payload;
    payload.set_game_board_etid(boardEtid);
    payload.set_completed(completed);
    payload.set_num_guesses(numGuesses);
    payload.set_play_time_seconds(playTimeSeconds);
    return Command(std::move(payload));
}
PlayerCommand CreateWordlyPurchaseExtraGuessCommand(int boardEtid, int dateOffset, bool isFree) {
    auto payload = MakeWordPayload<WordlyPurchaseExtraGuessCommand>(boardEtid, dateOffset);
    payload.set_is_free(isFree);
    return Command(std::move(payload));
}
PlayerCommand CreateWordlySetShownLetterCommand(int boardEtid, int dateOffset, int letterIndex, int guessIndex) {
    auto payload = MakeWordPayload<WordlySetShownLetterCommand>(boardEtid, dateOffset);
    payload.set_letter_index(letterIndex);
    payload.set_guess_index(guessIndex);
    return Command(std::move(payload));
}
PlayerCommand CreateWordlySetPowerUpLetterStateCommand(int boardEtid, int dateOffset, std::string letter, int state) {
    auto payload = MakeWordPayload<WordlySetPowerUpLetterStateCommand>(boardEtid, dateOffset);
    payload.set_letter(std::move(letter));
    payload.set_state(state);
    return Command(std::move(payload));
}
PlayerCommand CreateWordlyKeepStreakCommand(bool accepted, int coinCost) {
    WordlyKeepStreakCommand payload;
    payload.set_accepted(accepted);
    payload.set_coin_cost(coinCost);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const WordlyStartBoardCommand& command, CommandScope& scope) {
    RecordInteraction(scope);
    Player& record = scope.player.record;
    auto& board = (*record.mutable_wordly_board_states())[command.game_board_etid()];
    auto& word = (*board.mutable_board_word_states())[command.key()];
    word.set_word(command.word());
    word.set_date_offset(command.key());
    word.clear_guesses();
    *word.mutable_start_time() = ToTimestamp(scope.now);
    if (command.last_easy_index() != -1) {
        if (!record.has_wordly_shared_state()) record.mutable_wordly_shared_state()->set_hard_index(-1);
        record.mutable_wordly_shared_state()->set_easy_index(command.last_easy_index());
    }
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlySubmitWordCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    RecordInteraction(scope);
    (*word)->add_guesses(command.word());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyRestartBoardCommand& command, CommandScope& scope) {
    RecordInteraction(scope);
    if (auto* board = FindBoard(scope.player.record, command.game_board_etid()))
        board->mutable_board_word_states()->erase(command.key());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyBoardEnterCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    RecordInteraction(scope);
    *(*word)->mutable_last_start_time() = ToTimestamp(scope.now);
    (*word)->set_is_timing(!(*word)->finished()); // a finished word is not timed
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyBoardExitCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    RecordInteraction(scope);
    StopClock(**word, scope.now);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyBoardFinishedCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    if (!WordlyFeature(scope.player)) return ErrorResult("no feature component");
    RecordInteraction(scope);
    (*word)->set_finished(true);
    (*word)->set_finishedcorrectly(command.correct());
    StopClock(**word, scope.now);
    CountForStreak(scope, command.game_board_etid(), command.correct());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyLogBoardStatsCommand& command, CommandScope& scope) {
    Player& record = scope.player.record;
    auto* board = FindBoard(record, command.game_board_etid());
    if (!board) return ErrorResult(fmt::format("No board state for {}", command.game_board_etid()));
    RecordInteraction(scope);
    std::optional<int> streak;
    if (record.has_wordly_streak_state() && IsWordlyStreakEnabled(scope.player, scope.now))
        streak = record.wordly_streak_state().current_streak();
    LogStats(*board->mutable_board_stats(), command, streak);
    LogStats(*record.mutable_wordly_global_board_stats(), command, streak);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyPurchaseExtraGuessCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    if (!command.is_free()) {
        const int price = WordlyExtraGuessCost(scope.player, command.game_board_etid(), command.key(), scope.now);
        if (GetCoins(scope.player, scope.now) < price) return ErrorResult("Not enough coins");
        GrantResource(scope.player, KnownETs::Coins, -price, scope.now,
                      scope.CreateContext(GrantContextType::WordlyBuyGuess));
    }
    RecordInteraction(scope);
    (*word)->set_extra_guesses((*word)->extra_guesses() + 1);
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlySetShownLetterCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    RecordInteraction(scope);
    auto& shown = *(*word)->add_shown_letters();
    shown.set_letter_index(command.letter_index());
    shown.set_guess_index(command.guess_index());
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlySetPowerUpLetterStateCommand& command, CommandScope& scope) {
    const auto word = FindWord(command, scope.player.record);
    if (!word) return ErrorResult(word.error());
    RecordInteraction(scope);
    (*(*word)->mutable_power_up_letter_states())[command.letter()] = command.state();
    return OkResult();
}

PlayerCommandResult ExecuteCommand(const WordlyKeepStreakCommand& command, CommandScope& scope) {
    Player& record = scope.player.record;
    if (!record.has_wordly_streak_state()) return ErrorResult("null streak state");
    auto& streak = *record.mutable_wordly_streak_state();
    if (!streak.has_streak_expires_after()) return ErrorResult("no prev streak expiry");
    if (!command.accepted()) {
        streak.set_current_streak(0);
        streak.set_prev_streak(0);
        return OkResult();
    }
    if (command.coin_cost() > GetCoins(scope.player, scope.now)) return ErrorResult("not enough coins to keep streak");
    const bool hasExpired = StreakTime(record, streakName, scope.now) > ToDateTime(streak.streak_expires_after());
    if (hasExpired && streak.current_streak() > 0)
        streak.set_current_streak(std::max(streak.current_streak(), streak.prev_streak()));
    else if (streak.prev_streak() > 0)
        streak.set_current_streak(streak.current_streak() + streak.prev_streak());
    else
        return ErrorResult("no previous streak to keep");
    streak.set_prev_streak(0);
    ExtendStreak(record, scope.now);
    if (command.coin_cost() > 0)
        GrantResource(scope.player, KnownETs::Coins, -command.coin_cost(), scope.now,
                      scope.CreateContext(GrantContextType::WordlyKeepStreak));
    return OkResult();
}

void AddWordlyCommands(CommandTable& commands) {
    commands.Add<WordlyBoardEnterCommand>();
    MarkAutomatic<WordlyBoardEnterCommand>();
    commands.Add<WordlyBoardExitCommand>();
    MarkAutomatic<WordlyBoardExitCommand>();
    commands.Add<WordlyBoardFinishedCommand>();
    commands.Add<WordlyKeepStreakCommand>();
    commands.Add<WordlyLogBoardStatsCommand>();
    commands.Add<WordlyPurchaseExtraGuessCommand>();
    commands.Add<WordlyRestartBoardCommand>();
    commands.Add<WordlySetPowerUpLetterStateCommand>();
    commands.Add<WordlySetShownLetterCommand>();
    commands.Add<WordlyStartBoardCommand>();
    MarkAutomatic<WordlyStartBoardCommand>();
    commands.Add<WordlySubmitWordCommand>();
}

} // namespace game
