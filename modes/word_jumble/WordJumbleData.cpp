#include "modes/word_jumble/WordJumbleData.h"

namespace client {

namespace {

constexpr size_t wordRounds = 6, minWordLength = 5, maxWordLength = 11;

std::vector<std::string> SplitAt(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (const auto part : std::views::split(text, separator)) parts.emplace_back(part.begin(), part.end());
    return parts;
}
bool IsLowercase(char c) { return c >= 'a' && c <= 'z'; }
bool IsUppercase(char c) { return c >= 'A' && c <= 'Z'; }

std::optional<WordJumbleData::Round> ReadRound(std::string word) {
    WordJumbleData::Round round;
    for (int i = 0; i < int(word.size()); ++i) {
        if (IsUppercase(word[i])) {
            round.letterIndices.push_back(i);
            word[i] = char(word[i] - 'A' + 'a');
        }
        if (!IsLowercase(word[i])) return std::nullopt;
    }
    if (word.size() < minWordLength || word.size() > maxWordLength) return std::nullopt;
    round.word = std::move(word);
    return round;
}

} // namespace

std::string WordJumbleData::Puzzle::PhraseLetters() const {
    std::string letters = phraseGuess;
    std::erase(letters, ' ');
    return letters;
}

std::string WordJumbleData::Puzzle::LettersToCollect() const {
    std::string letters;
    for (const auto& round : rounds)
        for (const int index : round.letterIndices) letters += round.word[size_t(index)];
    return letters;
}

std::expected<WordJumbleData, std::string> ReadWordJumbleData(std::string_view text) {
    WordJumbleData data;
    for (const auto& line : SplitAt(text, '\n')) {
        if (line.empty()) continue;
        const auto fields = SplitAt(line, '|');
        const auto makeError = [&](std::string_view message) {
            return std::unexpected(fmt::format("\"{}\" {}", fields.front(), message));
        };
        if (fields.size() != 5) return makeError("does not have five fields");
        WordJumbleData::Puzzle puzzle{fields[0], fields[1], fields[2], fields[3], {}};
        for (const auto& word : SplitAt(fields[4], ' ')) {
            auto round = ReadRound(word);
            if (!round) return makeError(fmt::format("has the invalid word \"{}\"", word));
            puzzle.rounds.push_back(std::move(*round));
        }
        if (puzzle.rounds.size() != wordRounds) return makeError("does not have a word for each day");
        if (!std::ranges::all_of(puzzle.PhraseLetters(), IsLowercase))
            return makeError("is not written in lowercase letters");
        data.puzzles.push_back(std::move(puzzle));
    }
    return data;
}

std::string JumbleWordPicture(std::string_view word) { return fmt::format("Art/Jumble/{}", word); }
std::string JumblePhrasePicture(std::string_view icon) { return fmt::format("Art/Jumble/Phrases/{}", icon); }

} // namespace client
