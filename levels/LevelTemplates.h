#pragma once

#include <boost/describe.hpp>

namespace client {

// The crosswords as they are packed with the game: each record is a JSON file below the content folder, with the
// fields' own names.

/// The levels of one theme.
struct QuibbletLevelTemplateIndexThemed {
    std::string Theme;
    std::vector<std::string> Puzzles;
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplateIndexThemed, (), (Theme, Puzzles))

/// Which levels there are: "Quibblets/Indices/AllLevels".
struct QuibbletLevelTemplateIndex {
    std::vector<std::string> EasyPuzzles;
    std::vector<std::string> NormalPuzzles; // difficulty "Medium"
    std::vector<std::string> DemoPuzzles;
    std::vector<std::string> HardPuzzles;
    std::vector<std::string> TutorialPuzzles;
    std::optional<std::vector<QuibbletLevelTemplateIndexThemed>> EasyThemedIndex;
    std::optional<std::vector<QuibbletLevelTemplateIndexThemed>> NormalThemedIndex;
    std::optional<std::vector<QuibbletLevelTemplateIndexThemed>> HardThemedIndex;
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
    std::string WordLiteral; // the answer and a picture clue: first-time boards only
    std::string ForceIcon;
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplateWord, (), (Row, Col, IsVertical, WordId, IsThemed, WordLiteral, ForceIcon))

/// A grid and the words in it, without clues: "Quibblets/Levels/<id>".
struct QuibbletLevelTemplate {
    std::string LevelId;
    int Rows = 0;
    int Cols = 0;
    std::vector<QuibbletLevelTemplateWord> Words;
    std::string ThemeName;
    std::string ThemeCategory;
};
BOOST_DESCRIBE_STRUCT(QuibbletLevelTemplate, (), (LevelId, Rows, Cols, Words, ThemeName, ThemeCategory))

struct QuibbletBakedClue {
    std::string Answer;
    std::string Clue;
};
BOOST_DESCRIBE_STRUCT(QuibbletBakedClue, (), (Answer, Clue))

/// A newcomer's board with everything settled: "Quibblets/FTUELevels/<id>".
struct QuibbletBakedLevel {
    QuibbletLevelTemplate Template;
    std::string InitialTray;
    std::vector<std::string> Grid; // a text per row; "x" marks a letter that is there from the start
    std::vector<QuibbletBakedClue> Clues;
};
BOOST_DESCRIBE_STRUCT(QuibbletBakedLevel, (), (Template, InitialTray, Grid, Clues))

/// Where each record of a clue database begins: "Quibblets/Indices/HintWordIndex" and "ThemedHintWordIndex".
struct HintDatabaseIndex {
    std::vector<int> Offsets;
};
BOOST_DESCRIBE_STRUCT(HintDatabaseIndex, (), (Offsets))

} // namespace client
