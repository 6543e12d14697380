#include "levels/CrosswordLevel.h"
#include "levels/ClueList.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

CrosswordLevel SmallLevel() {
    return {"small",
            4,
            3,
            "",
            {{.answer = "cat", .clue = "It purrs", .row = 0, .col = 0, .hintId = 1},
             {.answer = "ore", .clue = "Miner's find", .row = 1, .col = 0, .hintId = 2},
             {.answer = "pen", .clue = "Ink user", .row = 2, .col = 0, .hintId = 3},
             {.answer = "ink", .clue = "Pen filler", .row = 3, .col = 0, .hintId = 4}}};
}

TEST(CrosswordLevelTest, TellsEveryFaultAndNamesTheWord) {
    struct {
        const char* name;
        std::function<void(CrosswordLevel&)> spoil;
        const char* fault;
    } cases[] = {
        {"out of the grid", [](auto& l) { l.words[2].col = 1; }, "\"pen\" leaves the grid"},
        {"twice", [](auto& l) { l.words[1].answer = "cat"; }, "\"cat\" is on the board twice"},
        {"letters disagree",
         [](auto& l) {
             l.words.push_back({.answer = "cop", .clue = "A", .isVertical = true, .hintId = 5});
             l.words.push_back({.answer = "arm", .clue = "B", .isVertical = true, .col = 1, .hintId = 6});
         },
         "\"arm\" and \"pen\" disagree about the letter at row 2, column 1"},
        {"clue over a letter",
         [](auto& l) { l.words.push_back({.answer = "en", .clue = "A", .row = 2, .col = 1, .hintId = 5}); },
         "the clue of \"en\" covers a letter of \"pen\""},
        {"same start", [](auto& l) { l.words.push_back({.answer = "ca", .clue = "A", .hintId = 5}); },
         "\"ca\" and \"cat\" start in the same cell"},
        {"empty cell", [](auto& l) { l.rows = 5; }, "row 4, column 2 is neither a letter nor a clue"},
        {"number taken", [](auto& l) { l.words[3].hintId = 1; }, "\"ink\" has the number 1"},
        {"no clue", [](auto& l) { l.words[0].clue = ""; }, "\"cat\" has no clue"},
        {"same clue", [](auto& l) { l.words[0].clue = "Ink user"; }, "have the same clue"},
        {"two blanks",
         [](auto& l) {
             l.words[0].clue = "___ nap";
             l.words[3].clue = "___ pen";
         },
         "both have a clue with a blank"},
        {"capitals", [](auto& l) { l.words[0].answer = "Cat"; }, "\"Cat\" is not a word of lower-case letters"},
        {"too few letters",
         [](auto& l) {
             l.rows = 4;
             l.cols = 2;
             l.words = {{.answer = "at", .clue = "A", .hintId = 1}};
         },
         "2 letters do not fill two trays"},
    };
    EXPECT_THAT(FindLevelFaults(SmallLevel()), IsEmpty());
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto level = SmallLevel();
        c.spoil(level);
        EXPECT_THAT(FindLevelFaults(level), testing::Contains(HasSubstr(c.fault)));
    }
}

TEST(CrosswordLevelTest, ChecksWhetherAClueFitsItsCell) {
    struct {
        const char* clue;
        bool isShared;
        const char* fault;
    } cases[] = {
        {"Man's best friend", false, ""},
        {"Man's best friend", true, "shares its cell"},
        {"Barks", true, ""},
        {"Opposite of the other one", false, "more than 24 characters"},
        {"Extraordinarily good", false, "a word of more than 11 letters"},
        {"A photo of old friends", false, ""},
        {"It is what we are after", false, ""},
        {"Dark chocolates everyday", false, "two lines"},
        {"Fruit [red]", false, "characters that clues cannot have"},
        {"Two  blanks", false, "stray blanks"},
        {"", false, "is empty"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.clue);
        const auto fault = FindClueFault(c.clue, c.isShared);
        EXPECT_THAT(fault, HasSubstr(c.fault));
        EXPECT_EQ(fault.empty(), !*c.fault);
    }
}

TEST(CrosswordLevelTest, IsReadAsItWasWritten) {
    auto level = SmallLevel();
    level.words[0].clue = "\"Meow!\" sayer";
    level.words[1].icon = "icon_ore";
    level.words[2].isThemed = true;
    EXPECT_EQ(ReadLevel(WriteLevel(level)), level);
}

TEST(CrosswordLevelTest, SaysWhatIsWrongWithAFile) {
    const std::pair<const char*, const char*> cases[] = {
        {"{", "not readable as JSON"},
        {"[]", "not a JSON object"},
        {R"({"LevelId": "a", "Rows": 3.5, "Cols": 3, "Theme": ""})", "\"Rows\" must be a whole number"},
        {R"({"LevelId": "a", "Rows": 3, "Cols": 3, "Theme": ""})", "\"Hints\" must be a list"},
        {R"({"LevelId": "a", "Rows": 3, "Cols": 3, "Theme": "", "Hints": [{"Answer": 7}]})",
         "hint 1: \"Answer\" must be a text"},
    };
    for (const auto& [text, fault] : cases) {
        const auto level = ReadLevel(text);
        ASSERT_FALSE(level) << text;
        EXPECT_THAT(level.error(), HasSubstr(fault));
    }
}

TEST(ClueListTest, NamesTheLineAndTheWordOfAFault) {
    const auto words = ReadClueList("ant\tTiny worker\tPicnic pest\nbee\tBuzzer\n");
    ASSERT_TRUE(words) << words.error();
    EXPECT_EQ((*words)[0].answer, "ant");
    EXPECT_THAT((*words)[0].clues, ElementsAre("Tiny worker", "Picnic pest"));

    const std::pair<const char*, const char*> cases[] = {
        {"ant\tTiny worker\nbee\n", "\"bee\" has no clue"},
        {"ant\tTiny worker\nBee\tBuzzer\n", "\"Bee\" is not a word"},
        {"bee\tBuzzer\nant\tTiny worker\n", "\"ant\" must come before \"bee\""},
        {"ant\tTiny worker\nant\tPest\n", "\"ant\" must come before \"ant\""},
        {"ant\tTiny worker\nbee\tHard-working honey producer\n", "the clue \"Hard-working"},
        {"ant\tTiny worker\nbees\tBee's friends\n", "names the answer"},
        {"ant\tTiny worker\nroom\tBedroom, e.g.\n", "names the answer"},
    };
    for (const auto& [text, fault] : cases) {
        const auto list = ReadClueList(text);
        ASSERT_FALSE(list) << text;
        EXPECT_THAT(list.error(), AllOf(HasSubstr("line 2"), HasSubstr(fault)));
    }
}

TEST(ClueListTest, WordsWhoseCluesTellOfEachOtherClash) {
    const CluedWord calf{"calf", {"Lower leg part", "Cows' baby, for one"}};
    const std::pair<CluedWord, const char*> cases[] = {
        {{"cow", {"Milk giver"}}, "the clue \"Cows' baby, for one\" names \"cow\""},
        {{"shin", {"Place above a calf"}}, "the clue \"Place above a calf\" names \"calf\""},
        {{"shin", {"Kick's target", "Lower leg part"}}, "have the same clue"},
        {{"one", {"Single"}}, ""},
        {{"art", {"Paintings, say"}}, ""},
    };
    for (const auto& [other, clash] : cases) {
        SCOPED_TRACE(other.answer);
        EXPECT_THAT(FindClash(calf, other), HasSubstr(clash));
        EXPECT_EQ(FindClash(other, calf).empty(), !*clash);
    }
}

} // namespace
} // namespace client
