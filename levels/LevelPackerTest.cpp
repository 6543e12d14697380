#include "levels/LevelPacker.h"
#include "app/util/TempFolder.h"
#include "levels/CrosswordLevel.h"
#include "levels/HintDatabase.h"
#include "platform/core/Files.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::ElementsAre;

TEST(HintDatabaseTest, WritesALinePerWordAndWhereItBegins) {
    HintDatabase database;
    database.AddWord("Cat");
    database.AddWord("cat");
    database.AddWord("dog");
    database.AddClue("cat", "It purrs");
    database.AddClue("CAT", "Pet");
    database.AddClue("cow", "It moos"); // never added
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

TEST(LevelPackerTest, WritesNothingWhenALevelIsWrong) {
    TempFolder folder;
    std::filesystem::create_directories(folder / "levels/easy");
    const CrosswordLevel level{"one",
                               1,
                               12,
                               "",
                               {{.answer = "cats", .clue = "They purr", .hintId = 1},
                                {.answer = "dog", .clue = "It moos", .col = 5, .hintId = 2},
                                {.answer = "cat", .clue = "It purrs", .col = 9, .hintId = 3}}};
    platform::ReplaceFile(folder / "levels/clues.tsv", "cat\tIt purrs\tDog's foe\ndog\tIt barks\n");
    platform::ReplaceFile(folder / "levels/long-words.txt", "");
    platform::ReplaceFile(folder / "levels/easy/two.json", WriteLevel(level));
    EXPECT_THAT(PackLevels(folder / "levels", folder / "pictures", folder / "content"),
                ElementsAre("easy/two.json: the file must bear the level's id, one",
                            "easy/two.json: \"cats\" is not in clues.tsv",
                            "easy/two.json: \"dog\": clues.tsv has no clue \"It moos\"",
                            "easy/two.json: \"cat\": the clue \"Dog's foe\" names \"dog\""));
    EXPECT_FALSE(std::filesystem::exists(folder / "content"));
}

TEST(LevelPackerTest, HalvesOfCellsShowOneClueWithAGapAtMost) {
    TempFolder folder;
    std::filesystem::create_directories(folder / "levels/easy");
    const CrosswordLevel level{"one",
                               7,
                               7,
                               "",
                               {{.answer = "pity", .clue = "Sympathy", .row = 1, .col = 1, .hintId = 1},
                                {.answer = "wage", .clue = "Worker's pay", .isVertical = true, .row = 2, .hintId = 2}}};
    platform::ReplaceFile(folder / "levels/long-words.txt", "");
    platform::ReplaceFile(folder / "levels/easy/one.json", WriteLevel(level));
    const auto pack = [&](const char* pity) {
        platform::ReplaceFile(folder / "levels/clues.tsv",
                              fmt::format("pity\t{}\nwage\tWorker's pay\tMinimum ___\n", pity));
        return PackLevels(folder / "levels", folder / "pictures", folder / "content");
    };
    // "Sympathy" has fewer letters than the other, but is too wide for the cell.
    const auto isFault = testing::Contains(testing::HasSubstr("pity, wage all show a clue with a gap"));
    EXPECT_THAT(pack("\"What a ___!\"\tSympathy"), isFault);
    EXPECT_THAT(pack("\"What a ___!\"\tSympathy\tMercy"), testing::Not(isFault));
}

TEST(LevelPackerTest, LongWordsOfCluesGetTheirBreaks) {
    TempFolder folder;
    std::filesystem::create_directories(folder / "levels");
    platform::ReplaceFile(folder / "levels/clues.tsv",
                          "cat\tMountaintop yard's pet\tIn a schoolyard\tIn schoolyards\n");
    platform::ReplaceFile(folder / "levels/long-words.txt", "moun#tain#top\nschool#yard\n");
    EXPECT_THAT(PackLevels(folder / "levels", folder / "pictures", folder / "content"), ElementsAre());
    EXPECT_EQ(platform::ReadFile(folder / "content/HintDatabase.txt"),
              "cat[Moun#tain#top yard's pet[In a school#yard[In schoolyards]\n");
}

TEST(LevelPackerTest, AWordsPictureIsOneMoreClue) {
    TempFolder folder;
    for (const auto* name : {"levels", "pictures"}) std::filesystem::create_directories(folder / name);
    platform::ReplaceFile(folder / "levels/clues.tsv", "cat\tIt purrs\n");
    platform::ReplaceFile(folder / "levels/long-words.txt", "");
    platform::ReplaceFile(folder / "pictures/icon_cat.svg", "");
    const auto pack = [&] { return PackLevels(folder / "levels", folder / "pictures", folder / "content"); };
    EXPECT_THAT(pack(), ElementsAre());
    EXPECT_EQ(platform::ReadFile(folder / "content/HintDatabase.txt"), "cat[It purrs]icon_cat]\n");
    platform::ReplaceFile(folder / "pictures/icon_cow.svg", "");
    EXPECT_THAT(pack(), ElementsAre("icon_cow: no word of clues.tsv has this picture"));
}

} // namespace
} // namespace client
