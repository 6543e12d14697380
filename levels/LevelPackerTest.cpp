#include "levels/LevelPacker.h"
#include "app/util/TempFolder.h"
#include "levels/HintDatabase.h"
#include "platform/core/Files.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::ElementsAre;

TEST(HintDatabaseTest, WritesALineAndAnOffsetForEachWord) {
    HintDatabase database;
    database.AddWord("Cat");
    database.AddWord("cat");
    database.AddWord("dog");
    database.AddClue("cat", "It purrs");
    database.AddClue("CAT", "Pet");
    database.AddClue("cow", "It moos"); // "cow" is not in the database
    database.AddClue("dog", "It barks");
    database.AddIconClue("dog", "icon_dog");

    EXPECT_EQ(database.GenerateDatabase(), "cat[It purrs[Pet]\ndog[It barks]icon_dog]\n");
    EXPECT_THAT(database.GenerateOffsetIndex(), ElementsAre(0, 18));
    EXPECT_EQ(database.GenerateJSONDatabase(), R"({"clues":[{"word":"cat","hints":["It purrs","Pet"],"iconHints":[]},)"
                                               R"({"word":"dog","hints":["It barks"],"iconHints":["icon_dog"]}],)"
                                               R"("lookup":[{"wordId":0,"word":"cat"},{"wordId":1,"word":"dog"}]})");
    EXPECT_EQ(database.TotalClues(), 4);
    EXPECT_EQ(*database.GetShortestClue("cat"), "Pet");
    EXPECT_EQ(database.GetWordID("Dog"), 1);
    EXPECT_FALSE(database.IsKnownWord("cow"));
    EXPECT_THROW(database.GetClueCount("cow"), std::out_of_range);
}

TEST(HintDatabaseTest, ListsItsWordsForOtherTools) {
    TempFolder folder;
    HintDatabase database;
    database.AddWord("cat");
    database.AddWord("dog");
    ASSERT_TRUE(database.WriteHaveReport(folder / "words.txt", ";", "100"));
    EXPECT_EQ(platform::ReadFile(folder / "words.txt"), "cat;100\ndog;100\n");
    EXPECT_FALSE(database.WriteHaveReport(folder / "missing/words.txt", ";", "100"));
}

/// Packs a folder with levels and pictures that the test has written.
class LevelPackerTest : public testing::Test {
protected:
    LevelPackerTest() {
        for (const auto* name : {"levels", "pictures"}) std::filesystem::create_directories(folder / name);
        WriteSource("long-words.txt", "");
    }
    void WriteSource(const char* name, std::string_view text) { platform::ReplaceFile(folder / "levels" / name, text); }
    std::vector<std::string> Pack() { return PackLevels(folder / "levels", folder / "pictures", folder / "content"); }
    std::string Packed(const char* name) { return platform::ReadFile(folder / "content" / name).value_or(""); }

    TempFolder folder;
};

TEST_F(LevelPackerTest, WritesNothingWhenABoardIsWrong) {
    WriteSource("clues.tsv", "cat\tIt purrs\tDog's foe\ndog\tIt barks at a cat\n");
    WriteSource("easy.txt", "one\ncats.dog.cat\n\none\ncat.dog\n");
    EXPECT_THAT(Pack(), ElementsAre("easy.txt: one: \"cats\" is not in clues.tsv",
                                    "easy.txt: one: \"dog\" has no clue for this board: each names another answer or "
                                    "fits it as well",
                                    "easy.txt: one: there is another board of this name",
                                    "easy.txt: one: 6 letters do not fill two trays",
                                    "easy.txt: one: \"dog\" has no clue for this board: each names another answer or "
                                    "fits it as well"));
    EXPECT_FALSE(std::filesystem::exists(folder / "content"));
}

TEST_F(LevelPackerTest, ThemedWordsAvoidCluesForOtherMeanings) {
    WriteSource("clues.tsv", "bat\tCave hanger\tHitter's need\ncalculator\tSum finder\nyak\tChatter\n");
    WriteSource("off-theme.tsv", "bat animals\tHitter's need\nbat games\tCave hanger\nyak\tChatter\n");
    WriteSource("themes.txt", "animals: bat yak\n");
    std::filesystem::create_directory(folder / "levels/themed");
    WriteSource("themed/easy.txt", "animals_1\nbat.calculator.yak\n");
    EXPECT_THAT(Pack(), ElementsAre());
    // The line begins with the level's id, the numbers of rows and columns, and the number of words. For each word
    // follow: row, column, whether it is vertical, word id, whether it belongs to the theme, number of clues, clues.
    // The theme comes last.
    EXPECT_EQ(Packed("Quibblets/Levels.txt"), "animals_1 1 18 3 0 0 0 1 1 1 0 0 4 0 1 0 1 0 0 15 0 2 1 1 0 animals\n");
    WriteSource("themes.txt", "food: apple\n");
    EXPECT_THAT(
        Pack(),
        ElementsAre("themed/easy.txt: animals_1: no word of the board belongs to the theme \"animals\" in themes.txt"));
}

TEST_F(LevelPackerTest, EachLetterOfTheFirstTrayMustFitTheBoard) {
    std::filesystem::create_directory(folder / "levels/first");
    WriteSource("clues.tsv", "cat\tIt purrs\n");
    const auto packWithTray = [&](std::string_view tray) {
        WriteSource(
            "first/one.json",
            fmt::format(R"({{"LevelId": "one", "Rows": 1, "Cols": 3, "Theme": "", "Tray": "{}", "Filled": ["x.."],
                "Hints": [{{"HintId": 1, "Row": 0, "Col": 0, "IsVertical": false, "Answer": "cat", "Hint": "It purrs",
                "Icon": "", "IsThemed": false}}]}})",
                        tray));
        return Pack();
    };
    EXPECT_THAT(packWithTray("ta"), ElementsAre());
    EXPECT_THAT(
        Packed("Quibblets/FTUELevels/one.json"),
        testing::HasSubstr(R"("InitialTray":"ta","Grid":["x.."],"Clues":[{"Answer":"cat","Clue":"It purrs"}])"));
    EXPECT_THAT(packWithTray("cat"), ElementsAre("first/one.json: there is no place for the letter c"));
}

TEST_F(LevelPackerTest, LongWordsInCluesGetLineBreaks) {
    WriteSource("clues.tsv", "cat\tMountaintop yard's pet\tIn a schoolyard\tIn schoolyards\n");
    WriteSource("long-words.txt", "moun#tain#top\nschool#yard\n");
    EXPECT_THAT(Pack(), ElementsAre());
    EXPECT_EQ(Packed("HintDatabase.txt"), "cat[Moun#tain#top yard's pet[In a school#yard[In schoolyards]\n");
}

TEST_F(LevelPackerTest, APictureBecomesAnAdditionalClue) {
    WriteSource("clues.tsv", "cat\tIt purrs\n");
    platform::ReplaceFile(folder / "pictures/icon_cat.svg", "");
    EXPECT_THAT(Pack(), ElementsAre());
    EXPECT_EQ(Packed("HintDatabase.txt"), "cat[It purrs]icon_cat]\n");
    platform::ReplaceFile(folder / "pictures/icon_cow.svg", "");
    EXPECT_THAT(Pack(), ElementsAre("icon_cow: no word of clues.tsv has this picture"));
}

} // namespace
} // namespace client
