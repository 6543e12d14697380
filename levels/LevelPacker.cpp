#include "levels/LevelPacker.h"

#include "app/util/Lists.h"
#include "levels/Boards.h"
#include "levels/ClueDatabase.h"
#include "levels/ClueList.h"
#include "levels/HintDatabase.h"
#include "levels/LevelTemplates.h"
#include "platform/core/Files.h"

namespace client {

namespace fs = std::filesystem;

namespace {

/// A word that is always in the themed database: the game would treat an empty database as damaged.
constexpr std::string_view themedExample = "crossword";

constexpr std::string_view iconPrefix = "icon_";

constexpr std::string_view firstBoards = "first";

class Packer {
public:
    Packer(const fs::path& folder, const fs::path& pictures) : folder(folder), pictures(pictures) {}

    void Read() {
        const LongWords longWords(ReadSource(folder / "long-words.txt"));
        ReadClues(longWords);
        if (!faults.empty()) return; // without valid clues, every word would be reported as missing
        if (fs::exists(folder / firstBoards))
            for (const auto& entry : fs::directory_iterator(folder / firstBoards))
                ReadFirstBoard(entry.path(), longWords);
        ClueSelector selector(words, longWords);
        if (fs::exists(folder / "off-theme.tsv"))
            for (const auto& fault : selector.ReadOffThemeClues(ReadSource(folder / "off-theme.tsv")))
                AddFault("off-theme.tsv", fault);
        std::set<std::string> ids;
        boards = ReadAllBoards(folder);
        for (const auto& [file, list] : boards)
            for (const auto& board : list) {
                const std::string location = file + ".txt: " + board.id;
                if (!ids.insert(board.id).second) AddFault(location, "there is another board of this name");
                for (const auto& fault : FindLevelFaults(board)) AddFault(location, fault);
                StoreAllowedClues(location, board, selector.FindAllowedClues(board));
            }
    }

    void Write(const fs::path& content) {
        for (const auto* oldFolder : {"LevelService", "Quibblets/Levels", "Quibblets/FTUELevels"})
            fs::remove_all(content / oldFolder);
        for (const auto& level : bakedLevels)
            WriteRecord(content / "Quibblets/FTUELevels" / (level.Template.LevelId + ".json"), level);
        themedClues.AddWord(themedExample);
        themedClues.AddClue(themedExample, "What this is");
        std::string templates;
        std::map<std::string, std::map<std::string, LevelOffsets>> offsets; // keys: name of the file, and theme
        for (const auto& [file, list] : boards) {
            std::string levels;
            std::map<std::string, LevelOffsets> serviceOffsets;
            for (const auto& board : list) {
                const auto& clues = allowedCluesByBoard.at(board.id);
                offsets[file][board.theme].emplace_back(board.id, int(templates.size()));
                templates += WriteTemplate(MakeTemplateWithClues(board, clues));
                serviceOffsets[board.theme].emplace_back(board.id, int(levels.size()));
                levels += ToServiceJson(board, clues);
            }
            // For the level service, the boards of the folder "themed/easy" are named "easythemed".
            const auto name = file.substr(file.find('/') + 1) + (file.contains('/') ? "themed" : "");
            WriteRecord(content / "LevelService" / (name + ".json"), serviceOffsets);
            WriteFile(content / "LevelService" / (name + ".txt"), levels);
        }
        WriteFile(content / "Quibblets/Levels.txt", templates);
        WriteRecord(content / "Quibblets/Indices/AllLevels.json",
                    QuibbletLevelTemplateIndex{.EasyPuzzles = offsets["easy"][""],
                                               .NormalPuzzles = offsets["medium"][""],
                                               .HardPuzzles = offsets["hard"][""],
                                               .TutorialPuzzles = offsets["tutorial"][""],
                                               .EasyThemedIndex = offsets["themed/easy"],
                                               .NormalThemedIndex = offsets["themed/medium"],
                                               .HardThemedIndex = offsets["themed/hard"]});
        WriteDatabase(content, "", clues);
        WriteDatabase(content, "Themed", themedClues);
    }

    std::vector<std::string> faults;

private:
    void AddFault(std::string_view location, std::string_view problem) {
        faults.push_back(fmt::format("{}: {}", location, problem));
    }

    void ReadClues(const LongWords& longWords) {
        auto list = ReadClueList(ReadSource(folder / "clues.tsv"));
        if (!list) return AddFault("clues.tsv", list.error());
        words = std::move(*list);
        for (const auto& word : words) {
            clues.AddWord(word.answer);
            for (const auto& clue : word.clues) clues.AddClue(word.answer, longWords.MarkBreaks(clue));
        }
        ReadPictures();
    }

    void ReadPictures() {
        if (!fs::exists(pictures)) return;
        std::vector<std::string> icons;
        for (const auto& entry : fs::directory_iterator(pictures)) icons.push_back(entry.path().stem().string());
        std::ranges::sort(icons);
        for (const auto& icon : icons) {
            const auto word = icon.substr(std::min(icon.size(), iconPrefix.size()));
            if (icon.starts_with(iconPrefix) && clues.IsKnownWord(word))
                clues.AddIconClue(word, icon);
            else
                faults.push_back(fmt::format("{}: no word of clues.tsv has this picture", icon));
        }
    }

    void ReadFirstBoard(const fs::path& file, const LongWords& longWords) {
        const auto location = file.lexically_relative(folder).string(), text = ReadSource(file);
        const auto level = ReadLevel(text);
        if (!level) return AddFault(location, level.error());
        const auto plainLevel = WithPlainLetters(*level);
        for (const auto& fault : FindLevelFaults(plainLevel)) AddFault(location, fault);
        for (const auto& fault : FindClueFaults(plainLevel)) AddFault(location, fault);
        std::vector<CluedWord> boardClues; // only the clues of this board
        for (const auto& word : plainLevel.words) boardClues.push_back({word.answer, {word.clue}});
        std::ranges::sort(boardClues, {}, &CluedWord::answer);
        const auto allowedClues = ClueSelector(boardClues, longWords).FindAllowedClues(plainLevel);
        for (size_t i = 0; i < allowedClues.size(); ++i)
            if (allowedClues[i].empty())
                AddFault(location, fmt::format("the clue of \"{}\" names another answer", plainLevel.words[i].answer));
        if (file.stem() != level->id)
            AddFault(location, fmt::format("the file must be named after the level's id, {}", level->id));
        bakedLevels.push_back(MakeBakedLevel(location, *level, text));
    }

    /// Replaces each non-ASCII character in the clues with "e", so that it counts as one character in the checks.
    static CrosswordLevel WithPlainLetters(CrosswordLevel level) {
        for (auto& word : level.words) {
            std::string plain;
            for (const char c : word.clue)
                if ((c & 0xC0) != 0x80) plain += c & 0x80 ? 'e' : c; // skips the continuation bytes of UTF-8
            word.clue = std::move(plain);
        }
        return level;
    }

    /// Reports words without an allowed clue, and a theme to which no word of the board belongs. Then stores the
    /// allowed clues of the board.
    void StoreAllowedClues(const std::string& location, const CrosswordLevel& board,
                           std::vector<std::vector<int>> allowedClues) {
        for (size_t i = 0; i < board.words.size(); ++i) {
            const auto& word = board.words[i];
            if (allowedClues[i].empty())
                AddFault(
                    location,
                    clues.IsKnownWord(word.answer)
                        ? fmt::format("\"{}\" has no clue for this board: each {}names another answer or fits it as "
                                      "well",
                                      word.answer, SharesClueCell(board, word) ? "is too long for half a cell, " : "")
                        : fmt::format("\"{}\" is not in clues.tsv", word.answer));
        }
        if (!board.theme.empty() && std::ranges::none_of(board.words, &LevelWord::isThemed))
            AddFault(location,
                     fmt::format("no word of the board belongs to the theme \"{}\" in themes.txt", board.theme));
        allowedCluesByBoard.emplace(board.id, std::move(allowedClues));
    }

    QuibbletBakedLevel MakeBakedLevel(const std::string& file, const CrosswordLevel& level, const std::string& text) {
        QuibbletBakedLevel baked{.Template = MakeTemplate(level)};
        for (size_t i = 0; i < level.words.size(); ++i) {
            const auto& word = level.words[i];
            if (clues.IsKnownWord(word.answer)) baked.Template.Words[i].WordId = clues.GetWordID(word.answer);
            baked.Template.Words[i].WordLiteral = word.answer;
            baked.Template.Words[i].ForceIcon = word.icon;
            baked.Clues.push_back({word.answer, word.clue});
        }
        try {
            const auto fields = boost::json::parse(text).as_object();
            baked.InitialTray = boost::json::value_to<std::string>(fields.at("Tray"));
            baked.Grid = boost::json::value_to<std::vector<std::string>>(fields.at("Filled"));
        } catch (const std::exception&) {
            AddFault(file, "\"Tray\" must be a string, and \"Filled\" a list with a string for each row");
            return baked;
        }
        CheckFirstTray(file, level, baked);
        return baked;
    }

    /// Checks that the player can place every letter of the first tray.
    void CheckFirstTray(const std::string& file, const CrosswordLevel& level, const QuibbletBakedLevel& baked) {
        std::map<Cell, char> openCells;
        for (const auto& word : level.words)
            for (int i = 0; i < int(word.answer.size()); ++i) {
                const auto [row, col] = LetterCell(word, i);
                if (row >= int(baked.Grid.size()) || col >= int(baked.Grid[row].size()))
                    return AddFault(file, "\"Filled\" is smaller than the grid");
                if (baked.Grid[row][col] != 'x') openCells[{row, col}] = word.answer[i];
            }
        for (const char letter : baked.InitialTray) {
            const auto matchingCell =
                std::ranges::find(openCells, letter, [](const auto& cell) { return cell.second; });
            if (matchingCell == openCells.end())
                return AddFault(file, fmt::format("there is no place for the letter {}", letter));
            openCells.erase(matchingCell);
        }
    }

    static QuibbletLevelTemplate MakeTemplate(const CrosswordLevel& level) {
        QuibbletLevelTemplate result{.LevelId = level.id, .Rows = level.rows, .Cols = level.cols};
        result.ThemeName = level.theme;
        for (const auto& word : level.words)
            result.Words.push_back(
                {.Row = word.row, .Col = word.col, .IsVertical = word.isVertical, .IsThemed = word.isThemed});
        return result;
    }

    /// Creates the template of a board. Words of the board's theme refer to the themed clue database.
    QuibbletLevelTemplate MakeTemplateWithClues(const CrosswordLevel& board,
                                                const std::vector<std::vector<int>>& allowedClues) {
        auto result = MakeTemplate(board);
        for (size_t i = 0; i < board.words.size(); ++i) {
            const auto& answer = board.words[i].answer;
            if (board.words[i].isThemed && !themedClues.IsKnownWord(answer)) {
                themedClues.AddWord(answer);
                for (const auto& clue : clues.GetClues(answer)) themedClues.AddClue(answer, clue);
            }
            result.Words[i].WordId = (board.words[i].isThemed ? themedClues : clues).GetWordID(answer);
            result.Words[i].Clues = allowedClues[i];
        }
        return result;
    }

    /// Returns a board as JSON for the service. A word that occurs on several boards gets its next clue each time.
    std::string ToServiceJson(const CrosswordLevel& board, const std::vector<std::vector<int>>& allowedClues) {
        boost::json::array hints;
        bool hasGap = false;
        for (size_t i = 0; i < board.words.size(); ++i) {
            const auto& word = board.words[i];
            const auto& texts = clues.GetClues(word.answer);
            const auto clueIndices = WithoutSecondGap(texts, allowedClues[i], hasGap);
            const auto& clue = texts[clueIndices[useCounts[word.answer]++ % clueIndices.size()]];
            hasGap |= IsMissingPieceHint(clue);
            hints.push_back({{"HintId", word.hintId},
                             {"Row", word.row},
                             {"Col", word.col},
                             {"IsVertical", word.isVertical},
                             {"Answer", word.answer},
                             {"Hint", clue}});
            if (word.isThemed) hints.back().as_object()["IsThemed"] = true;
        }
        return boost::json::serialize(boost::json::object{{"LevelId", board.id},
                                                          {"Rows", board.rows},
                                                          {"Cols", board.cols},
                                                          {"Theme", board.theme},
                                                          {"Hints", std::move(hints)}}) +
               "\n";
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
    std::vector<CluedWord> words; // in the order of clues.tsv
    HintDatabase clues, themedClues;
    std::map<std::string, std::vector<CrosswordLevel>> boards; // key: path of the file without ".txt"
    /// The clues that each word of a board may show, as indices into the word's list of clues. The key is the board's
    /// id.
    std::map<std::string, std::vector<std::vector<int>>> allowedCluesByBoard;
    std::unordered_map<std::string, size_t> useCounts; // number of times that each word was used
    std::vector<QuibbletBakedLevel> bakedLevels;
};

} // namespace

std::vector<std::string> PackLevels(const fs::path& levels, const fs::path& pictures, const fs::path& content) {
    Packer packer(levels, pictures);
    packer.Read();
    if (packer.faults.empty()) packer.Write(content);
    return packer.faults;
}

} // namespace client
