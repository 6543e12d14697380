#include "levels/LevelPacker.h"

#include "levels/ClueDatabase.h"
#include "levels/ClueList.h"
#include "levels/CrosswordLevel.h"
#include "levels/HintDatabase.h"
#include "levels/LevelTemplates.h"
#include "platform/core/Files.h"

#include <boost/algorithm/string.hpp>

namespace client {

namespace fs = std::filesystem;

namespace {

/// The themed database must exist, and one without records cannot be told from a broken one.
constexpr std::string_view themedExample = "crossword";

constexpr std::string_view iconPrefix = "icon_";

/// The folder of the boards that newcomers get. Such a level also says which letters are there from the start, and
/// which five the player begins with; one that is not in English has a "Locale".
constexpr std::string_view firstBoards = "first";

class Packing {
public:
    Packing(const fs::path& folder, const fs::path& pictures) : folder(folder), pictures(pictures) {}

    void Read() {
        ReadClues();
        if (!faults.empty()) return; // every word would be missing
        std::vector<fs::path> files;
        for (const auto& entry : fs::recursive_directory_iterator(folder))
            if (entry.path().extension() == ".json") files.push_back(entry.path());
        std::ranges::sort(files);
        for (const auto& file : files) ReadLevelFile(file);
    }

    void Write(const fs::path& content) {
        for (const auto* stale : {"LevelService", "Quibblets/Levels", "Quibblets/FTUELevels"})
            fs::remove_all(content / stale);
        for (const auto& level : bakedLevels)
            WriteRecord(content / "Quibblets/FTUELevels" / (level.Template.LevelId + ".json"), level);
        QuibbletLevelTemplateIndex index;
        HintDatabase themed;
        themed.AddWord(themedExample);
        themed.AddClue(themedExample, "What this is");
        std::map<std::string, std::map<std::string, std::vector<std::string>>> byTheme; // by difficulty
        for (const auto& [difficulty, level] : levels) {
            if (!level.theme.empty()) {
                byTheme[difficulty][level.theme].push_back(level.id);
                AddThemedWords(themed, level);
                WriteRecord(content / "Quibblets/Levels" / (level.id + ".json"), MakeTemplate(level, themed));
                WriteFile(content / "LevelService" / (difficulty + "themed") / (level.id + ".json"), WriteLevel(level));
                continue;
            }
            if (difficulty == "tutorial") index.TutorialPuzzles.push_back(level.id);
            if (difficulty == "easy") index.EasyPuzzles.push_back(level.id);
            if (difficulty == "medium") index.NormalPuzzles.push_back(level.id);
            if (difficulty == "hard") index.HardPuzzles.push_back(level.id);
            WriteRecord(content / "Quibblets/Levels" / (level.id + ".json"), MakeTemplate(level, themed));
            WriteFile(content / "LevelService" / difficulty / (level.id + ".json"), WriteLevel(level));
        }
        index.EasyThemedIndex = IndexOf(byTheme["easy"]);
        index.NormalThemedIndex = IndexOf(byTheme["medium"]);
        index.HardThemedIndex = IndexOf(byTheme["hard"]);
        WriteRecord(content / "Quibblets/Indices/AllLevels.json", index);
        WriteDatabase(content, "", clues);
        WriteDatabase(content, "Themed", themed);
    }

    std::vector<std::string> faults;

private:
    void Fault(const fs::path& file, std::string_view why) {
        faults.push_back(fmt::format("{}: {}", file.lexically_relative(folder).string(), why));
    }

    void ReadClues() {
        const auto file = folder / "clues.tsv";
        const auto text = platform::ReadFile(file);
        if (!text) return void(faults.push_back(text.error()));
        const auto words = ReadClueList(*text);
        if (!words) return Fault(file, words.error());
        const auto breaks = ReadBreaks();
        for (const auto& word : *words) {
            clues.AddWord(word.answer);
            for (const auto& clue : word.clues) clues.AddClue(word.answer, MarkBreaks(clue, breaks));
            cluedWords.emplace(word.answer, word);
        }
        ReadPictures();
        ReadOffTheme();
    }

    /// `data/levels/off-theme.tsv`: clues that are fine, but not on a board whose theme is another sense of the word.
    void ReadOffTheme() {
        const auto file = folder / "off-theme.tsv";
        if (!fs::exists(file)) return;
        const auto words = ReadClueList(platform::ReadFile(file).value_or(""));
        if (!words) return Fault(file, words.error());
        for (const auto& word : *words)
            for (const auto& clue : word.clues) {
                const auto known = cluedWords.find(word.answer);
                if (known == cluedWords.end() ||
                    std::ranges::find(known->second.clues, clue) == known->second.clues.end())
                    Fault(file, fmt::format("\"{}\" has no clue \"{}\"", word.answer, clue));
                offTheme.emplace(word.answer, clue);
            }
    }

    void ReadPictures() {
        if (!fs::exists(pictures)) return;
        std::vector<std::string> icons;
        for (const auto& entry : fs::directory_iterator(pictures)) icons.push_back(entry.path().stem().string());
        std::ranges::sort(icons);
        for (const auto& icon : icons) {
            const auto word = icon.substr(std::min(icon.size(), iconPrefix.size()));
            if (icon.starts_with(iconPrefix) && cluedWords.contains(word))
                clues.AddIconClue(word, icon);
            else
                faults.push_back(fmt::format("{}: no word of clues.tsv has this picture", icon));
        }
    }

    using Breaks = std::map<std::string, std::vector<size_t>, std::less<>>; // where each word gets its marks

    /// `data/levels/long-words.txt` says where these may be parted, "school#yard".
    Breaks ReadBreaks() {
        const auto text = platform::ReadFile(folder / "long-words.txt");
        if (!text) faults.push_back(text.error());
        std::istringstream lines(text.value_or(""));
        Breaks breaks;
        for (std::string word; lines >> word;) {
            std::vector<size_t> marks;
            for (size_t at = 0; (at = word.find('#', at)) != word.npos; ++at) marks.push_back(at);
            breaks.emplace(boost::erase_all_copy(word, "#"), std::move(marks));
        }
        return breaks;
    }

    /// A cell then shows a long word on two lines rather than in tiny letters.
    static std::string MarkBreaks(std::string clue, const Breaks& breaks) {
        for (size_t start = 0, end = 0; start < clue.size(); start = end + 1) {
            for (end = start; end < clue.size() && std::isalpha(clue[end]);) ++end;
            const auto word = breaks.find(boost::to_lower_copy(clue.substr(start, end - start)));
            if (word == breaks.end()) continue;
            for (const size_t mark : word->second) clue.insert(start + mark, 1, '#');
            end += word->second.size();
        }
        return clue;
    }

    void ReadLevelFile(const fs::path& file) {
        const auto text = platform::ReadFile(file);
        if (!text) return void(faults.push_back(text.error()));
        auto level = ReadLevel(*text);
        if (!level) return Fault(file, level.error());
        const bool isFirstBoard = file.parent_path().filename() == firstBoards;
        const bool isForeign = isFirstBoard && boost::json::parse(*text).as_object().contains("Locale");
        for (const auto& fault : FindLevelFaults(isForeign ? WithPlainLetters(*level) : *level)) Fault(file, fault);
        if (file.stem() != level->id) Fault(file, fmt::format("the file must bear the level's id, {}", level->id));
        if (!isForeign) CheckWords(file, *level, isFirstBoard);
        if (isFirstBoard)
            bakedLevels.push_back(Bake(file, *level, *text));
        else
            levels.emplace_back(file.parent_path().filename(), std::move(*level));
    }

    /// A first board in another language brings its clues along. Their letters with accents count like all others.
    static CrosswordLevel WithPlainLetters(CrosswordLevel level) {
        for (auto& word : level.words) {
            std::string plain;
            for (const char c : word.clue)
                if ((c & 0xC0) != 0x80) plain += c & 0x80 ? 'e' : c; // one for each letter of UTF-8
            word.clue = std::move(plain);
        }
        return level;
    }

    /// The game shows any clue that a word has, not only the one that the level names; on a first board that one alone.
    void CheckWords(const fs::path& file, const CrosswordLevel& level, bool isFirstBoard) {
        std::vector<CluedWord> words;
        for (const auto& word : level.words) {
            const auto known = cluedWords.find(word.answer);
            if (known == cluedWords.end()) {
                Fault(file, fmt::format("\"{}\" is not in clues.tsv", word.answer));
                continue;
            }
            CluedWord clued = known->second;
            if (!word.clue.empty() && std::ranges::find(clued.clues, word.clue) == clued.clues.end())
                Fault(file, fmt::format("\"{}\": clues.tsv has no clue \"{}\"", word.answer, word.clue));
            if (isFirstBoard) clued.clues = {word.clue};
            for (const auto& other : words)
                if (const auto clash = FindClash(clued, other); !clash.empty()) Fault(file, clash);
            words.push_back(std::move(clued));
        }
        if (!isFirstBoard) CheckSharedCells(file, level);
    }

    /// Half a cell always shows the same clue of a word, and one with a gap is enough for a board.
    void CheckSharedCells(const fs::path& file, const CrosswordLevel& level) {
        std::map<Cell, std::vector<std::string>> starts;
        for (const auto& word : level.words) starts[ClueCell(word)].push_back(word.answer);
        std::vector<std::string> withGap;
        for (const auto& [cell, answers] : starts)
            for (const auto& answer : answers)
                if (answers.size() > 1 && clues.IsKnownWord(answer) &&
                    IsMissingPieceHint(ClueForHalfCell(clues.GetClues(answer))))
                    withGap.push_back(answer);
        if (withGap.size() > 1) Fault(file, fmt::format("{} all show a clue with a gap", fmt::join(withGap, ", ")));
    }

    QuibbletBakedLevel Bake(const fs::path& file, const CrosswordLevel& level, const std::string& text) {
        QuibbletBakedLevel baked{.Template = MakeTemplate(level, {})};
        for (size_t i = 0; i < level.words.size(); ++i) {
            const auto& word = level.words[i];
            baked.Template.Words[i].WordLiteral = word.answer;
            baked.Template.Words[i].ForceIcon = word.icon;
            baked.Clues.push_back({word.answer, word.clue});
        }
        try {
            const auto fields = boost::json::parse(text).as_object();
            baked.InitialTray = boost::json::value_to<std::string>(fields.at("Tray"));
            baked.Grid = boost::json::value_to<std::vector<std::string>>(fields.at("Filled"));
        } catch (const std::exception&) {
            Fault(file, "\"Tray\" must be a text, and \"Filled\" one for each row");
            return baked;
        }
        CheckOpening(file, level, baked);
        return baked;
    }

    /// The player can place every letter that he begins with.
    void CheckOpening(const fs::path& file, const CrosswordLevel& level, const QuibbletBakedLevel& baked) {
        std::map<Cell, char> open;
        for (const auto& word : level.words)
            for (int i = 0; i < int(word.answer.size()); ++i) {
                const auto [row, col] = LetterCell(word, i);
                if (row >= int(baked.Grid.size()) || col >= int(baked.Grid[row].size()))
                    return Fault(file, "\"Filled\" is smaller than the grid");
                if (baked.Grid[row][col] != 'x') open[{row, col}] = word.answer[i];
            }
        for (const char letter : baked.InitialTray) {
            const auto place = std::ranges::find(open, letter, [](const auto& cell) { return cell.second; });
            if (place == open.end()) return Fault(file, fmt::format("there is no place for the letter {}", letter));
            open.erase(place);
        }
    }

    /// Words of a theme are looked up in a database of their own, without clues that lead elsewhere.
    void AddThemedWords(HintDatabase& themed, const CrosswordLevel& level) const {
        for (const auto& word : level.words) {
            if (!word.isThemed || themed.IsKnownWord(word.answer)) continue;
            const auto& texts = cluedWords.find(word.answer)->second.clues;
            const auto& marked = clues.GetClues(word.answer); // in the same order
            const auto isShort = [&](size_t clue) { return FindClueFault(texts[clue], true).empty(); };
            std::vector<size_t> fitting, others;
            for (size_t i = 0; i < texts.size(); ++i)
                (offTheme.contains({word.answer, texts[i]}) ? others : fitting).push_back(i);
            // One must have room in half a cell.
            const auto other = std::ranges::find_if(others, isShort);
            if (std::ranges::none_of(fitting, isShort) && other != others.end()) fitting.push_back(*other);
            themed.AddWord(word.answer);
            for (const size_t clue : fitting) themed.AddClue(word.answer, marked[clue]);
        }
    }

    static std::vector<QuibbletLevelTemplateIndexThemed>
    IndexOf(const std::map<std::string, std::vector<std::string>>& levelsByTheme) {
        std::vector<QuibbletLevelTemplateIndexThemed> index;
        for (const auto& [theme, levels] : levelsByTheme) index.push_back({theme, levels});
        return index;
    }

    QuibbletLevelTemplate MakeTemplate(const CrosswordLevel& level, const HintDatabase& themed) const {
        QuibbletLevelTemplate result{.LevelId = level.id, .Rows = level.rows, .Cols = level.cols};
        result.ThemeName = level.theme;
        for (const auto& word : level.words) {
            const HintDatabase& database = word.isThemed ? themed : clues;
            result.Words.push_back({.Row = word.row,
                                    .Col = word.col,
                                    .IsVertical = word.isVertical,
                                    .WordId = database.IsKnownWord(word.answer) ? database.GetWordID(word.answer) : 0,
                                    .IsThemed = word.isThemed});
        }
        return result;
    }

    static void WriteDatabase(const fs::path& content, std::string_view kind, const HintDatabase& database) {
        WriteFile(content / fmt::format("{}HintDatabase.txt", kind), database.GenerateDatabase());
        WriteRecord(content / fmt::format("Quibblets/Indices/{}HintWordIndex.json", kind),
                    HintDatabaseIndex{database.GenerateOffsetIndex()});
    }

    template <class Record> static void WriteRecord(const fs::path& file, const Record& record) {
        WriteFile(file, boost::json::serialize(boost::json::value_from(record)));
    }

    static void WriteFile(const fs::path& file, std::string_view contents) {
        fs::create_directories(file.parent_path());
        if (const int error = platform::ReplaceFile(file, contents))
            throw fs::filesystem_error("cannot write", file, std::error_code(error, std::generic_category()));
    }

    const fs::path &folder, &pictures;
    HintDatabase clues;
    std::map<std::string, CluedWord, std::less<>> cluedWords;   // as written
    std::set<std::pair<std::string, std::string>> offTheme;     // words with clues
    std::vector<std::pair<std::string, CrosswordLevel>> levels; // by folder, which is the difficulty
    std::vector<QuibbletBakedLevel> bakedLevels;
};

} // namespace

std::vector<std::string> PackLevels(const fs::path& levels, const fs::path& pictures, const fs::path& content) {
    Packing packing(levels, pictures);
    packing.Read();
    if (packing.faults.empty()) packing.Write(content);
    return packing.faults;
}

} // namespace client
