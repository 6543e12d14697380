// Generates crosswords for data/levels. Run a release build by hand, review the new boards and commit the good ones:
//   boardmaker make data/levels easy 10    adds ten boards to data/levels/easy.txt, preferring rarely used words
//   boardmaker theme data/levels animals medium 10    the same, with several words of a theme in themes.txt
//   boardmaker show data/levels easy_001 …    prints boards with clues, as in the game
//   boardmaker sample data/levels 20       prints 20 random boards of all sizes with clues, for a review
//   boardmaker report data/levels          lists similar boards, and words and clues that repeat too often
#include "tools/boardmaker/Collection.h"
#include "tools/boardmaker/Filler.h"
#include "tools/boardmaker/Report.h"

#include "levels/Boards.h"
#include "levels/ClueDatabase.h"

#include <future>

namespace {

using namespace boardmaker;
using client::CrosswordLevel;
namespace fs = std::filesystem;

struct Size {
    std::string_view difficulty;
    std::vector<Cell> grids;
};
const Size sizes[] = {{"mini", {{3, 3}}}, {"easy", {{7, 6}}}, {"medium", {{8, 7}, {9, 7}}}, {"hard", {{11, 9}}}};

// Number of patterns that are generated for a board, and number of attempts to fill each. The best result is used.
constexpr int patternsPerBoard = 8, fillsPerPattern = 40;
constexpr int minThemedWords = 4;

/// Returns the words that are too difficult for easy boards.
std::set<std::string> ReadHarderWords(const fs::path& levels) {
    std::istringstream text(client::ReadSource(levels / "harder-words.txt"));
    return {std::istream_iterator<std::string>(text), {}};
}

Pattern PatternFor(Cell grid, Random& random) {
    if (grid == Cell{3, 3}) return {3, 3, std::vector<std::uint8_t>(9)};
    for (;;)
        if (auto pattern = MakePattern(grid.first, grid.second, random)) return *pattern;
}

std::vector<client::CluedWord> ReadClues(const fs::path& levels) {
    auto words = client::ReadClueList(client::ReadSource(levels / "clues.tsv"));
    if (!words) throw std::runtime_error("clues.tsv: " + words.error());
    return std::move(*words);
}

client::LongWords ReadLongWords(const fs::path& levels) {
    return client::LongWords(client::ReadSource(levels / "long-words.txt"));
}

/// Calls `work` for each number from 0 to `count` - 1, on all CPU cores. Returns the results in the order of the
/// numbers.
template <class Work> auto RunOnAllCores(int count, Work work) {
    std::vector<decltype(work(0))> results(count);
    std::atomic<int> next = 0;
    std::vector<std::future<void>> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            for (int number; (number = next++) < count;) results[number] = work(number);
        }));
    for (auto& core : workers) core.get();
    return results;
}

/// Describes the boards to generate, and their number. The theme may be empty.
struct BoardRequest {
    Size size;
    int count = 0;
    std::string theme;
};

class BoardGenerator {
public:
    BoardGenerator(const fs::path& levels, BoardRequest request)
        : levels(levels), request(std::move(request)), cluedWords(ReadClues(levels)),
          clueSelector(cluedWords, ReadLongWords(levels)), vocabulary(Answers()) {
        if (!this->request.theme.empty()) themeWords = client::ReadThemes(levels).at(this->request.theme);
        for (const auto& [name, boards] : client::ReadAllBoards(levels)) {
            int position = 0;
            for (const auto& board : boards) {
                ids.insert(board.id);
                if (board.theme == this->request.theme) collection.Add(board, position++);
            }
            if (name == FileName()) nextPosition = position, boardsOfFile = boards;
        }
    }

    void Run() {
        const auto idPrefix = (request.theme.empty() ? "" : request.theme + "_") + std::string(request.size.difficulty);
        for (int number = 1; request.count > 0; ++number) {
            const auto id = fmt::format("{}_{:03}", idPrefix, number);
            if (ids.contains(id)) continue;
            auto board = GenerateBoard(request.size.grids[number % request.size.grids.size()], number);
            board.id = id;
            if (const auto faults = client::FindLevelFaults(board); !faults.empty())
                throw std::logic_error(id + ": " + faults.front());
            collection.Add(board, nextPosition++);
            // Inserts the new board after the other boards of its theme.
            const auto lastOfTheme = std::ranges::find_if(
                boardsOfFile | std::views::reverse, [&](const auto& other) { return other.id.starts_with(idPrefix); });
            boardsOfFile.insert(request.theme.empty() || lastOfTheme == boardsOfFile.rend() ? boardsOfFile.end()
                                                                                            : lastOfTheme.base(),
                                std::move(board));
            --request.count;
            std::ofstream(levels / (FileName() + ".txt"), std::ios::binary) << client::WriteBoards(boardsOfFile);
        }
    }

private:
    std::string FileName() const {
        return (request.theme.empty() ? "" : "themed/") + std::string(request.size.difficulty);
    }

    std::vector<std::string> Answers() const {
        const bool isEasy = request.size.difficulty == "easy" || request.size.difficulty == "mini";
        const auto harder = isEasy ? ReadHarderWords(levels) : std::set<std::string>();
        std::vector<std::string> answers;
        for (const auto& word : cluedWords)
            if (!harder.contains(word.answer)) answers.push_back(word.answer);
        return answers;
    }

    bool IsGood(const CrosswordLevel& board) const {
        const auto isThemed = [&](const auto& word) { return themeWords.contains(word.answer); };
        return (themeWords.empty() || std::ranges::count_if(board.words, isThemed) >= minThemedWords) &&
               std::ranges::none_of(clueSelector.FindAllowedClues(board), &std::vector<int>::empty);
    }

    /// Generates a board. `number` selects the random numbers, so the result does not depend on the number of CPU
    /// cores.
    CrosswordLevel GenerateBoard(Cell grid, int number) {
        // Words of the theme get lower ranks than all others, so that they are preferred.
        vocabulary.SetRanks([&](const std::string& word) {
            return collection.GetWeightedUseCount(word, nextPosition) - (themeWords.contains(word) ? 100 : 0);
        });
        for (int attempt = 0;; ++attempt) {
            using Rated = std::pair<double, CrosswordLevel>;
            const auto candidates = RunOnAllCores(patternsPerBoard, [&](int pattern) {
                Random random((std::uint64_t(number) << 32) + std::uint64_t(attempt * patternsPerBoard + pattern));
                return MakeBestBoard(PatternFor(grid, random), random);
            });
            const auto best = std::ranges::max_element(candidates, {}, &Rated::first);
            if (!best->second.words.empty()) return best->second;
        }
    }

    /// Returns the best board for the pattern, with its rating. If there is no good one, the returned board has no
    /// words.
    std::pair<double, CrosswordLevel> MakeBestBoard(const Pattern& pattern, Random& random) const {
        std::pair<double, CrosswordLevel> best(-1e9, {});
        for (int i = 0; i < fillsPerPattern; ++i) {
            auto board = FillPattern(pattern, vocabulary, random);
            if (!board || !IsGood(*board)) continue;
            const auto rating = collection.Rate(*board, nextPosition);
            if (rating && *rating > best.first) best = {*rating, std::move(*board)};
        }
        return best;
    }

    const fs::path levels;
    BoardRequest request;
    const std::vector<client::CluedWord> cluedWords;
    const client::ClueSelector clueSelector;
    Vocabulary vocabulary;
    std::set<std::string> themeWords, ids;
    Collection collection;
    std::vector<CrosswordLevel> boardsOfFile; // all boards in the file to which new ones are added
    int nextPosition = 0;                     // position of the next new board in the file
};

/// Prints boards. The clues are chosen as in the game.
class BoardPrinter {
public:
    explicit BoardPrinter(const fs::path& levels)
        : words(ReadClues(levels)), clueSelector(words, ReadLongWords(levels)) {
        clueSelector.ReadOffThemeClues(client::ReadSource(levels / "off-theme.tsv"));
    }

    void Print(const CrosswordLevel& board) {
        auto text = client::WriteBoards({board});
        std::istringstream grid(text);
        std::getline(grid, text);
        fmt::print("\n{}\n", text);
        const auto clues = ChooseClues(board);
        for (size_t i = 0; std::getline(grid, text) || i < clues.size(); ++i, text.clear())
            fmt::print("  {:{}}{}\n", text, board.cols + 4, i < clues.size() ? clues[i] : "");
    }

private:
    std::vector<std::string> ChooseClues(const CrosswordLevel& board) {
        const auto fitting = clueSelector.FindAllowedClues(board);
        std::vector<std::string> lines;
        bool hasGap = false;
        for (size_t i = 0; i < board.words.size(); ++i) {
            const auto& answer = board.words[i].answer;
            std::string clue = "?";
            if (!fitting[i].empty()) {
                const auto& texts = std::ranges::lower_bound(words, answer, {}, &client::CluedWord::answer)->clues;
                const auto clueIndices = client::WithoutSecondGap(texts, fitting[i], hasGap);
                clue = texts[clueIndices[random() % clueIndices.size()]];
                hasGap |= client::IsMissingPieceHint(clue);
            }
            lines.push_back(fmt::format("{:10} {}", answer, clue));
        }
        return lines;
    }

    const std::vector<client::CluedWord> words;
    client::ClueSelector clueSelector;
    std::mt19937 random{std::random_device{}()};
};

std::vector<CrosswordLevel> AllBoards(const fs::path& levels) {
    std::vector<CrosswordLevel> allBoards;
    for (const auto& [name, boards] : client::ReadAllBoards(levels))
        allBoards.insert(allBoards.end(), boards.begin(), boards.end());
    return allBoards;
}

void PrintBoards(const fs::path& levels, std::span<const std::string> ids) {
    BoardPrinter printer(levels);
    for (const auto& board : AllBoards(levels))
        if (std::ranges::find(ids, board.id) != ids.end()) printer.Print(board);
}

void PrintSample(const fs::path& levels, int count) {
    BoardPrinter printer(levels);
    auto boards = AllBoards(levels);
    std::ranges::shuffle(boards, std::mt19937(std::random_device{}()));
    for (const auto& board : boards | std::views::take(count)) printer.Print(board);
}

} // namespace

int main(int count, char** arguments) try {
    const std::vector<std::string> parameters(arguments + 1, arguments + count);
    const auto sizeOf = [&](size_t argumentIndex) {
        const auto size = parameters.size() > argumentIndex
                              ? std::ranges::find(sizes, parameters[argumentIndex], &Size::difficulty)
                              : std::end(sizes);
        return size == std::end(sizes) ? nullptr : size;
    };
    if (parameters.size() == 4 && parameters[0] == "make" && sizeOf(2)) {
        BoardGenerator(parameters[1], {*sizeOf(2), std::stoi(parameters[3]), ""}).Run();
    } else if (parameters.size() == 5 && parameters[0] == "theme" && sizeOf(3)) {
        BoardGenerator(parameters[1], {*sizeOf(3), std::stoi(parameters[4]), parameters[2]}).Run();
    } else if (parameters.size() > 2 && parameters[0] == "show") {
        PrintBoards(parameters[1], std::span(parameters).subspan(2));
    } else if (parameters.size() == 3 && parameters[0] == "sample") {
        PrintSample(parameters[1], std::stoi(parameters[2]));
    } else if (parameters.size() == 2 && parameters[0] == "report") {
        fmt::print(
            "{}", Report(ReadClues(parameters[1]), ReadLongWords(parameters[1]), client::ReadAllBoards(parameters[1])));
    } else {
        fmt::print(stderr, "boardmaker make LEVELS mini|easy|medium|hard COUNT\n"
                           "boardmaker theme LEVELS THEME easy|medium|hard COUNT\nboardmaker show LEVELS ID...\n"
                           "boardmaker sample LEVELS COUNT\nboardmaker report LEVELS\n");
        return 2;
    }
} catch (const std::exception& error) {
    fmt::print(stderr, "boardmaker: {}\n", error.what());
    return 1;
}
