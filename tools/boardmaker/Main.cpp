// Makes crosswords for data/levels. Run it by hand, read what it made, check in what is good:
//   boardmaker make data/levels easy 10    adds ten boards to data/levels/easy, with words used little so far
//   boardmaker theme data/levels animals medium 10    the same with many words of that theme, from themes.txt
//   boardmaker show data/levels/easy/*     prints boards with their clues
//   boardmaker report data/levels          which words and clues will tire players
//   boardmaker sample data/levels 100      so many clues of random boards, to be read and judged
#include "tools/boardmaker/Filler.h"
#include "tools/boardmaker/Report.h"

namespace {

using namespace boardmaker;
using client::CrosswordLevel;
namespace fs = std::filesystem;

struct Size {
    std::string_view difficulty;
    std::vector<Cell> grids;
};
const Size sizes[] = {{"mini", {{3, 3}}}, {"easy", {{7, 6}}}, {"medium", {{8, 7}, {9, 7}}}, {"hard", {{11, 9}}}};

constexpr int triesPerBoard = 60; // the best of so many fills is kept
constexpr int triesPerThemedBoard = 20, fewestThemedWords = 4;

std::string ReadFile(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("cannot read " + path.string());
    return {std::istreambuf_iterator(file), {}};
}

CrosswordLevel ReadLevelFile(const fs::path& path) {
    auto level = client::ReadLevel(ReadFile(path));
    if (!level) throw std::runtime_error(path.string() + ": " + level.error());
    return *level;
}

/// Words that are fine on larger boards but would trip a beginner.
std::set<std::string> ReadHarderWords(const fs::path& path) {
    std::istringstream text(ReadFile(path));
    return {std::istream_iterator<std::string>(text), {}};
}

/// A line each: `animals: ant ape …`
std::set<std::string> ReadTheme(const fs::path& path, const std::string& theme) {
    std::istringstream text(ReadFile(path));
    for (std::string line; std::getline(text, line);)
        if (line.starts_with(theme + ": ")) {
            std::istringstream words(line.substr(theme.size() + 2));
            return {std::istream_iterator<std::string>(words), {}};
        }
    throw std::runtime_error(path.string() + ": there is no theme " + theme);
}

/// High for boards with many fresh words and some longer ones.
double Rate(const CrosswordLevel& level, const std::map<std::string, int>& uses) {
    double rating = 0;
    for (const auto& word : level.words) {
        const auto used = uses.find(word.answer);
        rating -= used == uses.end() ? 0 : used->second * used->second;
        rating += word.answer.size() > 4 ? 0.3 : 0;
    }
    return rating / double(level.words.size());
}

Pattern PatternFor(Cell grid, Random& random) {
    if (grid == Cell{3, 3}) return {3, 3, std::vector<bool>(9)};
    for (;;)
        if (auto pattern = MakePattern(grid.first, grid.second, random)) return *pattern;
}

std::vector<CrosswordLevel> ReadLevels(const fs::path& folder) {
    std::vector<CrosswordLevel> levels;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.path().extension() == ".json") levels.push_back(ReadLevelFile(entry.path()));
    std::ranges::sort(levels, {}, &CrosswordLevel::id);
    return levels;
}

std::vector<client::CluedWord> ReadClues(const fs::path& folder) {
    auto words = client::ReadClueList(ReadFile(folder / "clues.tsv"));
    if (!words) throw std::runtime_error("clues.tsv: " + words.error());
    return std::move(*words);
}

/// What a new board is to be: its words are marked when they belong to the theme.
struct Wish {
    Size size;
    int count = 0;
    std::string theme;
};

void Make(const fs::path& folder, const Wish& wish) {
    const auto difficulty = std::string(wish.size.difficulty);
    auto words = ReadClues(folder);
    if (difficulty == "easy" || difficulty == "mini") {
        const auto harder = ReadHarderWords(folder / "harder-words.txt");
        std::erase_if(words, [&](const auto& word) { return harder.contains(word.answer); });
    }
    Vocabulary vocabulary(std::move(words));
    const auto themed = wish.theme.empty() ? std::set<std::string>() : ReadTheme(folder / "themes.txt", wish.theme);
    vocabulary.Prefer(themed);
    std::map<std::string, int> uses;
    const auto countUses = [&](const CrosswordLevel& level) {
        for (const auto& word : level.words) {
            vocabulary.CountUse(word.answer);
            ++uses[word.answer];
        }
    };
    std::set<std::string> ids;
    for (const auto& level : ReadLevels(folder)) {
        if (level.theme == wish.theme) countUses(level);
        ids.insert(level.id);
    }

    Random random(ids.size() * 7919 + 17); // the same collection grows in the same way
    const auto target = wish.theme.empty() ? folder / difficulty : folder / "themed" / difficulty;
    const auto name = wish.theme.empty() ? difficulty : wish.theme + "_" + difficulty;
    const auto isGood = [&](const CrosswordLevel& level) {
        return themed.empty() ||
               std::ranges::count(level.words, true, &client::LevelWord::isThemed) >= fewestThemedWords;
    };
    fs::create_directories(target);
    for (int number = 1, count = wish.count; count > 0; ++number) {
        const auto id = fmt::format("{}_{:03}", name, number);
        if (ids.contains(id)) continue;
        const auto grid = wish.size.grids[number % wish.size.grids.size()];
        std::optional<CrosswordLevel> best;
        const int enough = themed.empty() ? triesPerBoard : triesPerThemedBoard;
        for (int tries = 0; tries < enough || !best; ++tries) {
            auto level = FillPattern(PatternFor(grid, random), vocabulary, random);
            if (!level) continue;
            for (auto& word : level->words) word.isThemed = themed.contains(word.answer);
            if (isGood(*level) && (!best || Rate(*level, uses) > Rate(*best, uses))) best = std::move(level);
        }
        best->id = id;
        best->theme = wish.theme;
        if (const auto faults = client::FindLevelFaults(*best); !faults.empty())
            throw std::logic_error(id + ": " + faults.front());
        countUses(*best);
        std::ofstream(target / (id + ".json"), std::ios::binary) << client::WriteLevel(*best);
        --count;
    }
}

void Show(const fs::path& path) {
    const auto level = ReadLevelFile(path);
    std::vector<std::string> grid(level.rows, std::string(level.cols, '.'));
    for (const auto& word : level.words)
        for (int i = 0; i < int(word.answer.size()); ++i) {
            const auto [row, col] = client::LetterCell(word, i);
            grid.at(row).at(col) = char(std::toupper(word.answer[i]));
        }
    fmt::print("\n{}\n", level.id);
    for (size_t i = 0; i < std::max(grid.size(), level.words.size()); ++i) {
        fmt::print("  {:{}}", i < grid.size() ? grid[i] : "", level.cols + 4);
        if (i < level.words.size()) fmt::print("{:10} {}", level.words[i].answer, level.words[i].clue);
        fmt::print("\n");
    }
}

void PrintReport(const fs::path& folder) {
    std::map<std::string, int> uses;
    for (const auto& level : ReadLevels(folder))
        for (const auto& word : level.words) ++uses[word.answer];
    fmt::print("{}", Report(ReadClues(folder), uses));
}

void PrintSample(const fs::path& folder, int count) {
    std::vector<std::string> clues;
    for (const auto& level : ReadLevels(folder))
        for (const auto& word : level.words) clues.push_back(fmt::format("{:10} {}", word.answer, word.clue));
    std::ranges::shuffle(clues, Random(std::random_device{}()));
    for (const auto& clue : clues | std::views::take(count)) fmt::print("{}\n", clue);
}

} // namespace

int main(int count, char** arguments) try {
    const std::vector<std::string> given(arguments + 1, arguments + count);
    const auto sizeOf = [&](size_t place) {
        const auto size =
            given.size() > place ? std::ranges::find(sizes, given[place], &Size::difficulty) : std::end(sizes);
        return size == std::end(sizes) ? nullptr : size;
    };
    if (given.size() == 4 && given[0] == "make" && sizeOf(2)) {
        Make(given[1], {*sizeOf(2), std::stoi(given[3]), ""});
    } else if (given.size() == 5 && given[0] == "theme" && sizeOf(3)) {
        Make(given[1], {*sizeOf(3), std::stoi(given[4]), given[2]});
    } else if (given.size() > 1 && given[0] == "show") {
        for (const auto& path : given | std::views::drop(1)) Show(path);
    } else if (given.size() == 2 && given[0] == "report") {
        PrintReport(given[1]);
    } else if (given.size() == 3 && given[0] == "sample") {
        PrintSample(given[1], std::stoi(given[2]));
    } else {
        fmt::print(stderr, "boardmaker make LEVELS mini|easy|medium|hard COUNT\n"
                           "boardmaker theme LEVELS THEME easy|medium|hard COUNT\nboardmaker show FILE...\n"
                           "boardmaker report LEVELS\nboardmaker sample LEVELS COUNT\n");
        return 2;
    }
} catch (const std::exception& error) {
    fmt::print(stderr, "boardmaker: {}\n", error.what());
    return 1;
}
