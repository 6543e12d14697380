#pragma once

#include <boost/describe.hpp>

namespace client {

// The crosswords that are packed with the game, and their indices. All levels are lines of one file, since there are
// thousands. The other files are JSON, and their keys are the field names of these structs.

/// Level ids in the order in which they are used, each with the offset of its line in the file of all levels.
using LevelOffsets = std::vector<std::pair<std::string, int>>;

/// The index of all levels: "Quibblets/Indices/AllLevels".
struct QuibbletLevelTemplateIndex {
    LevelOffsets EasyPuzzles;
    LevelOffsets NormalPuzzles; // difficulty "Medium"
    LevelOffsets DemoPuzzles;
    LevelOffsets HardPuzzles;
    LevelOffsets TutorialPuzzles;
    std::map<std::string, LevelOffsets> EasyThemedIndex, NormalThemedIndex, HardThemedIndex; // levels by theme
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplateIndex, (),
                      (EasyPuzzles, NormalPuzzles, DemoPuzzles, HardPuzzles, TutorialPuzzles, EasyThemedIndex,
                       NormalThemedIndex, HardThemedIndex))

struct QuibbletLevelTemplateWord {
    int Row = 0;
    int Col = 0;
    bool IsVertical = false;
    int WordId = 0; // index in the clue database or, for themed words, in the themed clue database
    bool IsThemed = false;
    std::string WordLiteral; // the answer; empty except on boards for new players
    std::string ForceIcon;   // name of a picture clue; empty except on boards for new players
    std::vector<int> Clues;  // which of the word's clues may be shown here, as indices; empty on boards for new players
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
/// Parses a line that WriteTemplate has written. Returns none if the line is damaged.
std::optional<QuibbletLevelTemplate> ReadTemplate(const std::string& line);

struct QuibbletBakedClue {
    std::string Answer;
    std::string Clue;
};
BOOST_DESCRIBE_STRUCT(QuibbletBakedClue, (), (Answer, Clue))

/// A board for new players, stored as "Quibblets/FTUELevels/<id>.json". Its clues, its first tray and the cells that
/// are filled from the start are fixed.
struct QuibbletBakedLevel {
    QuibbletLevelTemplate Template;
    std::string InitialTray;
    std::vector<std::string> Grid; // a string per row; "x" marks a letter that is filled from the start
    std::vector<QuibbletBakedClue> Clues;
};
BOOST_DESCRIBE_STRUCT(QuibbletBakedLevel, (), (Template, InitialTray, Grid, Clues))

/// An index file: the offset of each record in a clue database. There is one such file for normal clues, and one for
/// themed clues.
struct HintDatabaseIndex {
    std::vector<int> Offsets;
};
BOOST_DESCRIBE_STRUCT(HintDatabaseIndex, (), (Offsets))

} // namespace client
