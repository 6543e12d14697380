#pragma once

#include <boost/describe.hpp>

namespace client {

// The crosswords as they are packed with the game. Records are JSON files below the content folder, with the fields'
// own names; the levels themselves are lines of one file, as there are thousands.

/// Level ids in the order in which they are dealt, with their offsets in that file.
using LevelOffsets = std::vector<std::pair<std::string, int>>;

/// The index of all levels: "Quibblets/Indices/AllLevels".
struct QuibbletLevelTemplateIndex {
    LevelOffsets EasyPuzzles;
    LevelOffsets NormalPuzzles; // difficulty "Medium"
    LevelOffsets DemoPuzzles;
    LevelOffsets HardPuzzles;
    LevelOffsets TutorialPuzzles;
    std::map<std::string, LevelOffsets> EasyThemedIndex, NormalThemedIndex, HardThemedIndex; // by theme
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplateIndex, (),
                      (EasyPuzzles, NormalPuzzles, DemoPuzzles, HardPuzzles, TutorialPuzzles, EasyThemedIndex,
                       NormalThemedIndex, HardThemedIndex))

struct QuibbletLevelTemplateWord {
    int Row = 0;
    int Col = 0;
    bool IsVertical = false;
    int WordId = 0; // in the clue database, the themed one for themed words
    bool IsThemed = false;
    std::string WordLiteral; // the answer and a picture clue: only on boards for new players
    std::string ForceIcon;
    std::vector<int> Clues; // indices of the word's clues that may be shown here; empty on boards for new players
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplateWord, (), (Row, Col, IsVertical, WordId, IsThemed, WordLiteral, ForceIcon))

/// A grid and the words in it.
struct QuibbletLevelTemplate {
    std::string LevelId;
    int Rows = 0;
    int Cols = 0;
    std::vector<QuibbletLevelTemplateWord> Words;
    std::string ThemeName;
    std::string ThemeCategory;
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplate, (), (LevelId, Rows, Cols, Words, ThemeName, ThemeCategory))

/// Returns the line of a level for "Quibblets/Levels.txt".
std::string WriteTemplate(const QuibbletLevelTemplate& level);
/// Returns none for a damaged line.
std::optional<QuibbletLevelTemplate> ReadTemplate(const std::string& line);

struct QuibbletBakedClue {
    std::string Answer;
    std::string Clue;
};
BOOST_DESCRIBE_STRUCT(QuibbletBakedClue, (), (Answer, Clue))

/// A board for new players, with fixed clues and first letters: "Quibblets/FTUELevels/<id>".
struct QuibbletBakedLevel {
    QuibbletLevelTemplate Template;
    std::string InitialTray;
    std::vector<std::string> Grid; // a string per row; "x" marks a letter that is filled from the start
    std::vector<QuibbletBakedClue> Clues;
};
BOOST_DESCRIBE_STRUCT(QuibbletBakedLevel, (), (Template, InitialTray, Grid, Clues))

/// The offset of each record in a clue database: "Quibblets/Indices/HintWordIndex" and "ThemedHintWordIndex".
struct HintDatabaseIndex {
    std::vector<int> Offsets;
};
BOOST_DESCRIBE_STRUCT(HintDatabaseIndex, (), (Offsets))

} // namespace client
