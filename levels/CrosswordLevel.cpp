#include "levels/CrosswordLevel.h"

namespace client {

namespace json = boost::json;

namespace {

constexpr size_t maxClueLength = 24;       // fits on two lines in the smallest font size
constexpr size_t maxSharedClueLength = 14; // for each of two clues that share a cell
constexpr size_t maxClueWordLength = 11;   // maximum letters of one word, so that it fits on one line
constexpr size_t maxClueLineLength = 13;   // maximum letters and spaces on one line
constexpr int minLetters = 10;             // enough for two trays of five letters
constexpr int miniSize = 3;

bool FitsTwoLines(std::string_view clue) {
    if (clue.size() <= maxClueLineLength) return true;
    for (size_t space = clue.find(' '); space != clue.npos; space = clue.find(' ', space + 1))
        if (space <= maxClueLineLength && clue.size() - space - 1 <= maxClueLineLength) return true;
    return false;
}

bool HasBlank(std::string_view clue) { return clue.contains('_'); }

/// Reads the fields of a JSON object. Remembers the error of the first field that is missing or has the wrong type.
class FieldReader {
public:
    FieldReader(const json::object& object, std::string location) : object(object), location(std::move(location)) {}

    std::string Text(std::string_view key) {
        const auto* value = object.if_contains(key);
        if (value && value->is_string()) return std::string(value->as_string());
        return Fail(key, "a string"), "";
    }
    int Number(std::string_view key) {
        const auto* value = object.if_contains(key);
        if (value && value->is_int64() && std::in_range<int>(value->as_int64())) return int(value->as_int64());
        return Fail(key, "an integer"), 0;
    }
    bool Flag(std::string_view key) {
        const auto* value = object.if_contains(key);
        if (value && value->is_bool()) return value->as_bool();
        return Fail(key, "true or false"), false;
    }

    std::string error;

private:
    void Fail(std::string_view key, std::string_view kind) {
        if (error.empty()) error = fmt::format("{}: \"{}\" must be {}", location, key, kind);
    }

    const json::object& object;
    std::string location;
};

/// Collects the errors of a level, so that an author sees them all at once. Stops early only if the size of the grid is
/// invalid.
class LevelCheck {
public:
    explicit LevelCheck(const CrosswordLevel& level) : level(level) {}

    std::vector<std::string> Run() {
        if (level.id.empty()) AddFault("the level has no id");
        if (level.rows < 1 || level.cols < 1 || level.rows > 30 || level.cols > 30) {
            AddFault("a grid of {} rows and {} columns cannot be shown", level.rows, level.cols);
            return faults;
        }
        if (level.words.empty()) AddFault("the level has no words");
        for (const auto& word : level.words) PlaceLetters(word);
        for (const auto& word : level.words) PlaceClue(word);
        CheckGrid();
        return faults;
    }

private:
    template <class... Args> void AddFault(fmt::format_string<Args...> text, Args&&... args) {
        faults.push_back(fmt::format(text, std::forward<Args>(args)...));
    }

    void PlaceLetters(const LevelWord& word) {
        if (word.answer.size() < 2 || !std::ranges::all_of(word.answer, [](char c) { return c >= 'a' && c <= 'z'; }))
            AddFault("\"{}\" is not a word of lower-case letters", word.answer);
        if (!answers.insert(word.answer).second) AddFault("\"{}\" is on the board twice", word.answer);
        if (word.hintId < 1 || !hintIds.insert(word.hintId).second)
            AddFault("\"{}\" has the number {}, which is taken or below 1", word.answer, word.hintId);
        const auto [lastRow, lastCol] = LetterCell(word, int(word.answer.size()) - 1);
        if (word.row < 0 || word.col < 0 || lastRow >= level.rows || lastCol >= level.cols) {
            AddFault("\"{}\" leaves the grid", word.answer);
            return;
        }
        for (int i = 0; i < int(word.answer.size()); ++i) {
            const auto [existing, isNew] = letters.try_emplace(LetterCell(word, i), word.answer[i], &word);
            if (!isNew && existing->second.first != word.answer[i])
                AddFault("\"{}\" and \"{}\" disagree about the letter at row {}, column {}", word.answer,
                         existing->second.second->answer, existing->first.first, existing->first.second);
        }
    }

    void PlaceClue(const LevelWord& word) {
        const Cell cell = ClueCell(word);
        if (const auto letter = letters.find(cell); letter != letters.end())
            AddFault("the clue of \"{}\" covers a letter of \"{}\"", word.answer, letter->second.second->answer);
        auto& wordsInCell = clues[cell];
        for (const auto* other : wordsInCell)
            if (other->isVertical == word.isVertical)
                AddFault("\"{}\" and \"{}\" start in the same cell", word.answer, other->answer);
        wordsInCell.push_back(&word);
    }

    void CheckGrid() {
        for (int row = 0; row < level.rows; ++row)
            for (int col = 0; col < level.cols; ++col)
                if (!letters.contains({row, col}) && !clues.contains({row, col}))
                    AddFault("the cell at row {}, column {} is neither a letter nor a clue", row, col);
        const bool isMini = level.rows <= miniSize && level.cols <= miniSize;
        if (!isMini && int(letters.size()) < minLetters) AddFault("{} letters do not fill two trays", letters.size());
    }

    const CrosswordLevel& level;
    std::vector<std::string> faults;
    std::set<std::string_view> answers;
    std::set<int> hintIds;
    std::map<Cell, std::pair<char, const LevelWord*>> letters;
    std::map<Cell, std::vector<const LevelWord*>> clues;
};

} // namespace

Cell ClueCell(const LevelWord& word) { return LetterCell(word, -1); }

Cell LetterCell(const LevelWord& word, int letter) {
    return word.isVertical ? Cell{word.row + letter, word.col} : Cell{word.row, word.col + letter};
}

bool SharesClueCell(const CrosswordLevel& level, const LevelWord& word) {
    return std::ranges::count(level.words, ClueCell(word), [](const auto& other) { return ClueCell(other); }) > 1;
}

std::string FindClueFault(std::string_view clue, bool isShared) {
    if (clue.empty()) return "is empty";
    if (!std::ranges::all_of(clue, [](char c) { return c >= ' ' && c <= '~' && c != '[' && c != ']'; }))
        return "has invalid characters";
    if (clue.front() == ' ' || clue.back() == ' ' || clue.contains("  ")) return "has extra spaces";
    if (clue.size() > maxClueLength) return fmt::format("has more than {} characters", maxClueLength);
    if (isShared && clue.size() > maxSharedClueLength)
        return fmt::format("shares its cell and has more than {} characters", maxSharedClueLength);
    for (size_t start = 0; start < clue.size();) {
        const size_t end = std::min(clue.find(' ', start), clue.size());
        if (end - start > maxClueWordLength)
            return fmt::format("has a word of more than {} letters", maxClueWordLength);
        start = end + 1;
    }
    return FitsTwoLines(clue) ? "" : "does not fit on two lines";
}

std::expected<CrosswordLevel, std::string> ReadLevel(std::string_view text) {
    boost::system::error_code error;
    const auto value = json::parse(text, error);
    if (error) return std::unexpected("not readable as JSON: " + error.message());
    if (!value.is_object()) return std::unexpected("not a JSON object");

    FieldReader fields(value.as_object(), "level");
    CrosswordLevel level{
        fields.Text("LevelId"), fields.Number("Rows"), fields.Number("Cols"), fields.Text("Theme"), {}};
    if (!fields.error.empty()) return std::unexpected(fields.error);
    const auto* hints = value.as_object().if_contains("Hints");
    if (!hints || !hints->is_array()) return std::unexpected("level: \"Hints\" must be a list");
    for (const auto& hint : hints->as_array()) {
        const auto location = fmt::format("hint {}", level.words.size() + 1);
        if (!hint.is_object()) return std::unexpected(location + " is not a JSON object");
        FieldReader word(hint.as_object(), location);
        level.words.push_back({word.Text("Answer"), word.Text("Hint"), word.Text("Icon"), word.Flag("IsThemed"),
                               word.Flag("IsVertical"), word.Number("Row"), word.Number("Col"), word.Number("HintId")});
        if (!word.error.empty()) return std::unexpected(word.error);
    }
    return level;
}

std::vector<std::string> FindLevelFaults(const CrosswordLevel& level) { return LevelCheck(level).Run(); }

std::vector<std::string> FindClueFaults(const CrosswordLevel& level) {
    std::vector<std::string> faults;
    std::map<std::string_view, const LevelWord*> wordsByClue;
    const LevelWord* wordWithBlank = nullptr;
    for (const auto& word : level.words) {
        if (word.clue.empty()) {
            if (word.icon.empty()) faults.push_back(fmt::format("\"{}\" has no clue", word.answer));
            continue;
        }
        if (const auto fault = FindClueFault(word.clue, SharesClueCell(level, word)); !fault.empty())
            faults.push_back(fmt::format("\"{}\": the clue \"{}\" {}", word.answer, word.clue, fault));
        const auto [other, isNew] = wordsByClue.try_emplace(word.clue, &word);
        if (!isNew)
            faults.push_back(fmt::format("\"{}\" and \"{}\" have the same clue", word.answer, other->second->answer));
        if (!HasBlank(word.clue)) continue;
        if (wordWithBlank)
            faults.push_back(
                fmt::format("\"{}\" and \"{}\" both have a clue with a blank", word.answer, wordWithBlank->answer));
        wordWithBlank = &word;
    }
    return faults;
}

} // namespace client
