#include "modes/wordly/WordlyManager.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "modes/wordly/WordlyCommands.h"
#include "modes/wordly/WordlyLeaderboard.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/RandomManager.h"
#include "state/Requirements.h"
#include "state/Tuning.h"
#include "ui/Loc.h"

namespace client {

using game::WordlyGameBoardComponent;
using platform::Task;

namespace {

const platform::Log wordlyLog("client.WordlyManager");
using State = WordlySubmitWordResult::State;

const WordlyGameBoardComponent* BoardComponent(int etid) { return ET::Find<WordlyGameBoardComponent>(etid); }

int PlayTimeSeconds(const game::WordlyBoardWordState& word, game::Time now) {
    auto time = std::chrono::milliseconds(word.play_time_ms());
    if (word.is_timing())
        time += std::chrono::duration_cast<std::chrono::milliseconds>(now - game::ToTime(word.last_start_time()));
    return int(std::max<std::int64_t>(std::chrono::duration_cast<std::chrono::seconds>(time).count(), 0));
}

} // namespace

void WordlyManager::Init() {
    const auto& preferences = ServiceLocator::Preferences;
    wordLists = WordLists(WordLists::PlayableLocale(preferences ? preferences->Locale() : ""));
}

bool WordlyManager::IsFeatureUnlocked() const {
    return GameState::Player && game::CheckFeature(*GameState::Player, KnownETs::FeatureWordly, GameTime::Now());
}

int WordlyManager::GetGameBoardEtid(int boardLocEtid, const std::string& locale) const {
    const auto* boards = ET::Find<game::WordlyGameBoardLocComponent>(boardLocEtid);
    for (const std::string& language : {locale, std::string("en-US")}) {
        if (boards)
            for (const auto& item : boards->items())
                if (item.locale() == language) return item.game_board_etid();
        wordlyLog.Error("Could not find game board locale for {} in {}", language, ET::GetName(boardLocEtid));
    }
    return 0;
}

int WordlyManager::EasyBoardEtid() const { return BoardOf(KnownETs::WordlyGameBoardLocEasy); }

bool WordlyManager::IsHardMode(int gameBoardEtid) const {
    const auto* board = BoardComponent(gameBoardEtid);
    return board && board->word_file() == "hard";
}

bool WordlyManager::IsLocked(int gameBoardEtid) const {
    const auto* board = BoardComponent(gameBoardEtid);
    if (!board || board->locked_on_game_board_etid() == 0) return false;
    const auto& boards = GameState::Player->record.wordly_board_states();
    const auto requiredBoard = boards.find(board->locked_on_game_board_etid());
    return requiredBoard == boards.end() || requiredBoard->second.board_stats().words_played() < 1;
}

std::vector<game::WordlyExtraBoard> WordlyManager::BoardsOfTheDay() const {
    std::vector<game::WordlyExtraBoard> boards(1);
    boards[0].set_board_loc_etid(KnownETs::WordlyGameBoardLocEasy);
    if (const auto* variant = game::WordlyVariant(*GameState::Player, GameTime::Now()))
        boards.insert(boards.end(), variant->extra_boards().begin(), variant->extra_boards().end());
    return boards;
}

std::optional<game::WordlyExtraBoard> WordlyManager::GetPlayableBoard() const {
    for (const auto& board : BoardsOfTheDay())
        if (IsTodayPlayable(BoardOf(board.board_loc_etid()))) return board;
    return std::nullopt;
}

std::optional<WordlyActiveBoardWord> WordlyManager::FindWordSlot(int gameBoardEtid) const {
    const auto* board = BoardComponent(gameBoardEtid);
    if (!board || board->board_type_case() == WordlyGameBoardComponent::BOARD_TYPE_NOT_SET) return std::nullopt;
    WordlyActiveBoardWord slot{gameBoardEtid};
    if (!board->has_time_limited()) return slot;
    slot.period = game::WordlyPeriodAt(board->time_limited(), GameTime::Now());
    if (!slot.period) return std::nullopt;
    slot.dateOffset = slot.period->number;
    return slot;
}

Run WordlyManager::CurrentRun() {
    const auto& manager = ServiceLocator::WordlyManager;
    const auto slot = manager ? manager->FindWordSlot(manager->EasyBoardEtid()) : std::nullopt;
    return {.id = slot ? slot->dateOffset + 1 : 0};
}

bool WordlyManager::IsTodayPlayable(int gameBoardEtid) const {
    const auto slot = FindWordSlot(gameBoardEtid);
    if (!slot) return false;
    const auto* board = BoardComponent(gameBoardEtid);
    const auto* state = FindWordState(*slot);
    return state ? !state->finished() && int(state->word().size()) == board->word_len()
                 : wordLists.HasFile(board->word_file());
}

bool WordlyManager::HasWordToday() const {
    const auto easy = FindWordSlot(EasyBoardEtid());
    return GetPlayableBoard() || (easy && FindWordState(*easy));
}

Task<std::vector<WordlyActiveBoardWord>> WordlyManager::GetWordsOfTheDay() {
    std::vector<WordlyActiveBoardWord> words;
    for (const auto& board : BoardsOfTheDay())
        if (auto word = co_await GetActiveWord(BoardOf(board.board_loc_etid())); word.period && word.IsValid())
            words.push_back(std::move(word));
    co_return words;
}

Task<std::optional<NextWordlyBoard>> WordlyManager::GetNextBoard() {
    const auto board = GetPlayableBoard();
    if (!board) co_return std::nullopt;
    NextWordlyBoard next{.word = co_await GetActiveWord(BoardOf(board->board_loc_etid())),
                         .coinCost = board->coin_cost()};
    if (!next.word.IsValid()) co_return std::nullopt;
    // A word that the player has already begun is free.
    const auto* state = FindWordState(next.word);
    next.isFree = !board->require_rv() || (state && state->has_last_start_time());
    co_return next;
}

bool NextWordlyBoard::CanBegin() const {
    return isFree || coinCost > 0 || game::FeatureHooks::IsRewardedVideoAvailable();
}

bool WordlyManager::IsLeaderboardVariant() const {
    const auto* variant = game::WordlyVariant(*GameState::Player, GameTime::Now());
    return variant && variant->has_leaderboard() && FindWordlyLeaderboard();
}

Task<WordlyActiveBoardWord> WordlyManager::GetActiveWord(int gameBoardEtid) {
    auto slot = FindWordSlot(gameBoardEtid);
    if (!slot) {
        wordlyLog.Error("Board {} has not started yet, or has no duration", ET::GetName(gameBoardEtid));
        co_return WordlyActiveBoardWord{gameBoardEtid};
    }
    const auto* state = FindWordState(*slot);
    if (!state) co_return co_await PickWord(std::move(*slot));
    // Ignores a stored word if its length no longer fits the board, since the player could not type it.
    if (int(state->word().size()) == BoardComponent(gameBoardEtid)->word_len()) slot->word = state->word();
    co_return *slot;
}

Task<WordlyActiveBoardWord> WordlyManager::PickWord(WordlyActiveBoardWord slot) {
    const auto* board = BoardComponent(slot.gameBoardEtid);
    const auto answers = wordLists.Answers(board->word_file());
    if (answers.empty()) co_return slot;
    const int count = int(answers.size());
    game::LivePlayer& player = *GameState::Player;
    int index = slot.dateOffset % count, easyIndex = -1;
    if (!slot.period)
        index = player.Get<game::RandomManager>().RollExclusive(0, count);
    else if (board->word_file() == "easy") { // each player continues after the player's own last easy word
        if (player.record.has_wordly_shared_state())
            index = (player.record.wordly_shared_state().easy_index() + 1) % count;
        easyIndex = index;
    }
    if (int(answers[index].size()) != board->word_len()) {
        wordlyLog.Error("A word of {} is too long or too short", ET::GetName(slot.gameBoardEtid));
        co_return slot;
    }
    co_await Enqueue(
        game::CreateWordlyStartBoardCommand(slot.gameBoardEtid, answers[index], slot.dateOffset, easyIndex));
    // The game ignores commands if the player has meanwhile continued on another device. The word then remains empty,
    // and the board cannot be played on this device.
    if (FindWordState(slot)) slot.word = answers[index];
    co_return slot;
}

Task<void> WordlyManager::RestartBoard(int gameBoardEtid, int dateOffset) {
    co_await Enqueue(game::CreateWordlyRestartBoardCommand(gameBoardEtid, dateOffset));
}

const game::WordlyBoardWordState* WordlyManager::FindWordState(const WordlyActiveBoardWord& word) {
    return game::FindWordlyWord(*GameState::Player, word.gameBoardEtid, word.dateOffset);
}

bool WordlyManager::IsFinished(const WordlyActiveBoardWord& word) {
    const auto* state = FindWordState(word);
    return state && state->finished();
}

int WordlyManager::GuessesLeft(const WordlyActiveBoardWord& word) {
    const auto* board = BoardComponent(word.gameBoardEtid);
    return board ? game::WordlyGuessesLeft(*board, FindWordState(word)) : 0;
}

State WordlyManager::EvaluateGuess(const WordlyActiveBoardWord& word, const std::string& guess) {
    const auto* board = BoardComponent(word.gameBoardEtid);
    const auto* state = FindWordState(word);
    if (!board || !state || !word.IsValid() || state->finished()) return State::Error;
    if (GuessesLeft(word) <= 0) return State::NoMoreGuesses;
    if (int(guess.size()) != board->word_len()) return State::Error;
    if (board->rules().valid_words_only() && !wordLists.IsValid(guess)) return State::InvalidWord;
    if (board->rules().must_reuse_letters() && state->guesses_size() > 0 &&
        !game::ReusesLetters(*state->guesses().rbegin(), guess, word.word))
        return State::InvalidReuseLetter;
    return guess == word.word ? State::CorrectWord : State::ValidGuess;
}

Task<WordlySubmitWordResult> WordlyManager::SubmitWord(WordlyActiveBoardWord word, std::string guess) {
    WordlySubmitWordResult result;
    result.word = std::move(guess);
    for (char& letter : result.word)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    result.state = EvaluateGuess(word, result.word);
    if (result.state == State::Error || result.state == State::NoMoreGuesses)
        wordlyLog.Error("{}: no guess is expected now", ET::GetName(word.gameBoardEtid));
    if (result.state < State::ValidGuess) co_return result;
    result.letterStates = game::GetLetterStates(result.word, word.word);
    co_await Enqueue(game::CreateWordlySubmitWordCommand(word.gameBoardEtid, result.word, word.dateOffset));
    co_return result;
}

Task<bool> WordlyManager::FinishBoard(WordlyActiveBoardWord word, bool isProgressionQuest) {
    const auto* state = FindWordState(word);
    if (!state || state->finished()) co_return false;
    const bool isFound = game::IsWordlyWordFound(*state), isRewarded = isFound && !isProgressionQuest;
    const int guesses = state->guesses_size();

    std::vector<game::PlayerCommand> finishCommands;
    finishCommands.push_back(game::CreateWordlyBoardFinishedCommand(word.gameBoardEtid, word.dateOffset, isFound));
    if (!isProgressionQuest)
        finishCommands.push_back(game::CreateWordlyLogBoardStatsCommand(
            word.gameBoardEtid, isFound, isFound ? guesses : 0, PlayTimeSeconds(*state, GameTime::Now())));
    if (isRewarded) {
        const auto& rewards = game::Tuning(*GameState::Player).wordly_daily_win_rewards();
        finishCommands.push_back(
            game::CreateRewardGrantsCommand({rewards.begin(), rewards.end()}, game::GrantContextType::WordlyDailyWin));
    }
    // Saves these commands together. If they were saved separately and the game was killed in between, the reward would
    // be granted never or twice.
    const auto pendingSave = EnqueueTogether(std::move(finishCommands));
    if (!isProgressionQuest)
        co_await game::FeatureHooks::ScoreAchievements(game::CompleteWordOfTheDay, {{game::AttemptsUsed, guesses}});
    co_await pendingSave;
    if (isRewarded && IsLeaderboardVariant()) SubmitLeaderboardScore(word);
    if (isProgressionQuest) co_await HandleQuestResult(isFound);
    co_return isRewarded;
}

void WordlyManager::ScheduleLocalNotifications(const ScheduleReminder& schedule) const {
    if (!IsFeatureUnlocked()) return;
    const game::Time now = GameTime::Now();
    const auto lastPlayed = game::TryGetTimerDateTime(*GameState::Player, "wordly_interact");
    if (lastPlayed && now - *lastPlayed > std::chrono::days(5)) return;
    if (!lastPlayed) WrapErrors(Enqueue(game::CreateSetTimerCommand("wordly_interact", now)));
    const auto* board = BoardComponent(EasyBoardEtid());
    if (!board || !board->has_time_limited()) return;
    const auto& start = board->time_limited().start_date();
    const auto utcOffset = start.type() == game::DateType_Local ? platform::UtcOffset(now) : std::chrono::seconds(0);
    game::Time firstNotification =
        platform::GetStartOfDay(now + utcOffset) + std::chrono::hours(start.hour()) - utcOffset;
    if (firstNotification <= now) firstNotification += std::chrono::days(1);
    for (int day = 0; day < 5; ++day)
        schedule(firstNotification + std::chrono::days(day), "", Loc::alize(game::Notifications, "wordly_daily_notif"));
}

} // namespace client
