#include "modes/wordly/WordlyRules.h"

#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "platform/core/Dates.h"
#include "state/Requirements.h"

namespace game {

using enum WordlyLetterState;

WordlyLetterStates GetLetterStates(std::string_view guess, std::string_view word) {
    WordlyLetterStates states(guess.size(), NotUsed);
    std::array<int, 256> unmatchedCounts{}; // by letter: occurrences in the word that are not matched yet
    for (const unsigned char letter : word) ++unmatchedCounts[letter];
    for (size_t i = 0; i < guess.size(); ++i)
        if (i < word.size() && guess[i] == word[i]) {
            states[i] = Correct;
            --unmatchedCounts[static_cast<unsigned char>(guess[i])];
        }
    for (size_t i = 0; i < guess.size(); ++i)
        if (int& count = unmatchedCounts[static_cast<unsigned char>(guess[i])]; states[i] == NotUsed && count > 0) {
            states[i] = InWord;
            --count;
        }
    return states;
}

bool ReusesLetters(std::string_view previous, std::string_view guess, std::string_view word) {
    const auto previousStates = GetLetterStates(previous, word);
    auto guessStates = GetLetterStates(guess, word);
    for (size_t i = 0; i < previousStates.size(); ++i) {
        if (previousStates[i] != Correct) continue;
        if (guessStates.at(i) != Correct) return false;
        guessStates[i] = NotUsed; // each letter of the guess can be matched only once
    }
    for (size_t i = 0; i < previousStates.size(); ++i) {
        if (previousStates[i] != InWord) continue;
        size_t matchIndex = 0;
        while (matchIndex < guessStates.size() &&
               (guessStates[matchIndex] == NotUsed || guess[matchIndex] != previous[i]))
            ++matchIndex;
        if (matchIndex == guessStates.size()) return false;
        guessStates[matchIndex] = NotUsed;
    }
    return true;
}

const WordlyBoardWordState* FindWordlyWord(const Player& player, int boardEtid, int dateOffset) {
    const auto board = player.wordly_board_states().find(boardEtid);
    if (board == player.wordly_board_states().end()) return nullptr;
    const auto word = board->second.board_word_states().find(dateOffset);
    return word == board->second.board_word_states().end() ? nullptr : &word->second;
}

int WordlyGuessesLeft(const WordlyGameBoardComponent& board, const WordlyBoardWordState* word) {
    return board.guesses() + (word ? word->extra_guesses() - word->guesses_size() : 0);
}

bool IsWordlyWordFound(const WordlyBoardWordState& word) {
    return word.guesses_size() > 0 && *word.guesses().rbegin() == word.word();
}

std::optional<WordlyPeriod> WordlyPeriodAt(const WordlyTimeLimitedBoard& board, Time now) {
    if (board.duration() <= 0) return std::nullopt;
    // If the start date is in local time, the word changes at the same local time in every time zone.
    const bool isLocal = board.start_date().type() == DateType_Local;
    const auto toBoardTime = [&](Time time) { return isLocal ? ToLocalTime(time) : time; };
    const Time firstStart = ToDateTime(board.start_date());
    if (toBoardTime(now) < firstStart) return std::nullopt;
    const std::chrono::seconds periodLength(board.duration());
    const auto number = (toBoardTime(now) - firstStart) / periodLength;
    const auto fromBoardTime = [&](Time wall) { return isLocal ? FromLocalTime(wall) : wall; };
    return WordlyPeriod{int(number), fromBoardTime(firstStart + number * periodLength),
                        fromBoardTime(firstStart + (number + 1) * periodLength)};
}

const WordlyFeatureComponent* WordlyFeature(const LivePlayer& player) {
    return FindComponent<WordlyFeatureComponent>(player, KnownETs::FeatureWordly);
}

const WordlyVariantTuning* WordlyVariant(const LivePlayer& player, Time now) {
    if (const auto* feature = WordlyFeature(player))
        for (const auto& variant : feature->variant_tuning())
            if (CheckRequirements(variant.requirements(), player, now)) return &variant;
    return nullptr;
}

bool IsWordlyStreakEnabled(const LivePlayer& player, Time now) {
    const auto* feature = WordlyFeature(player);
    return feature && CheckRequirements(feature->streak_feature_requirements(), player, now);
}

namespace {
/// Returns the value at `index`. If the list is shorter, returns its last value; 0 for an empty list.
int ValueAtOrLast(const google::protobuf::RepeatedField<int>& values, int index) {
    return values.empty() ? 0 : values[std::clamp(index, 0, values.size() - 1)];
}
} // namespace

int WordlyPointsForGuesses(const LivePlayer& player, int guesses) {
    const auto* feature = WordlyFeature(player);
    return feature ? ValueAtOrLast(feature->wordly_leaderboard_score_per_guess(), guesses - 1) : 0;
}

int WordlyPointsForWord(const LivePlayer& player, const WordlyBoardWordState& word) {
    return word.finishedcorrectly() ? WordlyPointsForGuesses(player, word.guesses_size()) : 0;
}

int WordlyExtraGuessCost(const LivePlayer& player, int boardEtid, int dateOffset, Time now) {
    const auto* board = FindComponent<WordlyGameBoardComponent>(player, boardEtid);
    if (!board) return 0;
    const auto* word = FindWordlyWord(player, boardEtid, dateOffset);
    const auto* variant = WordlyVariant(player, now);
    return ValueAtOrLast(board->extra_guess_costs(), word ? word->extra_guesses() : 0) +
           (variant ? std::max(variant->cost_increase(), 0) : 0);
}

StreakPrice WordlyKeepStreakPrice(const LivePlayer& player, int streak) {
    const auto* feature = WordlyFeature(player);
    return feature ? StreakPrice::Of(feature->keep_streak_coin_costs(), streak) : StreakPrice();
}

int WordlyStreakToKeep(const Player& player) {
    const auto& streak = player.wordly_streak_state();
    return streak.has_streak_expires_after() ? streak.prev_streak() : 0;
}

} // namespace game
