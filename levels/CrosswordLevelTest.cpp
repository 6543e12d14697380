#include "levels/CrosswordLevel.h"
#include "levels/Boards.h"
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

TEST(CrosswordLevelTest, ReportsEachErrorWithItsWord) {
    struct {
        const char* name;
        std::function<void(CrosswordLevel&)> damage;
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
    const auto faultsOf = [](const CrosswordLevel& level) {
        auto faults = FindLevelFaults(level);
        std::ranges::move(FindClueFaults(level), std::back_inserter(faults));
        return faults;
    };
    EXPECT_THAT(faultsOf(SmallLevel()), IsEmpty());
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        auto level = SmallLevel();
        c.damage(level);
        EXPECT_THAT(faultsOf(level), testing::Contains(HasSubstr(c.fault)));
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
        {"Fruit [red]", false, "invalid characters"},
        {"Two  blanks", false, "extra spaces"},
        {"", false, "is empty"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.clue);
        const auto fault = FindClueFault(c.clue, c.isShared);
        EXPECT_THAT(fault, HasSubstr(c.fault));
        EXPECT_EQ(fault.empty(), !*c.fault);
    }
}

TEST(BoardsTest, EachRunOfLettersIsAWord) {
    const std::string text = "one\n.a.d\ncove\n.edd\n\ntwo\nox\n.e\n";
    const auto boards = ReadBoards(text);
    ASSERT_EQ(boards.size(), 2);
    EXPECT_EQ(boards[0].id, "one");
    EXPECT_EQ(boards[0].cols, 4);
    EXPECT_THAT(boards[0].words,
                ElementsAre(LevelWord{.answer = "cove", .row = 1, .hintId = 1},
                            LevelWord{.answer = "edd", .row = 2, .col = 1, .hintId = 2},
                            LevelWord{.answer = "aoe", .isVertical = true, .col = 1, .hintId = 3},
                            LevelWord{.answer = "ded", .isVertical = true, .col = 3, .hintId = 4},
                            LevelWord{.answer = "vd", .isVertical = true, .row = 1, .col = 2, .hintId = 5}));
    EXPECT_EQ(WriteBoards(boards), text);
    EXPECT_THAT(FindLevelFaults(ReadBoards("three\n.cat\ndo\n").front()),
                testing::Contains(HasSubstr("row 1, column 2 is neither a letter nor a clue")));
}

TEST(CrosswordLevelTest, ReportsErrorsInLevelFiles) {
    const std::pair<const char*, const char*> cases[] = {
        {"{", "not readable as JSON"},
        {"[]", "not a JSON object"},
        {R"({"LevelId": "a", "Rows": 3.5, "Cols": 3, "Theme": ""})", "\"Rows\" must be an integer"},
        {R"({"LevelId": "a", "Rows": 3, "Cols": 3, "Theme": ""})", "\"Hints\" must be a list"},
        {R"({"LevelId": "a", "Rows": 3, "Cols": 3, "Theme": "", "Hints": [{"Answer": 7}]})",
         "hint 1: \"Answer\" must be a string"},
    };
    for (const auto& [text, fault] : cases) {
        const auto level = ReadLevel(text);
        ASSERT_FALSE(level) << text;
        EXPECT_THAT(level.error(), HasSubstr(fault));
    }
}

TEST(ClueListTest, ReportsTheLineAndTheWordOfAnError) {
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

TEST(ClueListTest, CluesThatGiveAwayOtherAnswersAreExcluded) {
    const std::vector<CluedWord> words{{"also", {"Too", "As well"}},
                                       {"art", {"Paintings, say"}},
                                       {"calf", {"Lower leg part", "Cows' baby, for one", "Leg part"}},
                                       {"cow", {"Milk giver", "Calf's mother"}},
                                       {"lowly", {"Humble"}},
                                       {"one", {"Single"}},
                                       {"shin", {"Lower leg part", "Kick's target"}},
                                       {"too", {"Overly"}}};
    const ClueSelector selector(words, LongWords(""));
    const auto cluesOfCalfWith = [&](const char* other, Cell place) {
        return selector.FindAllowedClues(
            {.words = {{.answer = "calf", .row = 1, .col = 1},
                       {.answer = other, .isVertical = true, .row = place.first, .col = place.second}}});
    };
    const Cell away{5, 5}, below{2, 0}; // where the second word begins; at `below`, it shares the clue cell of "calf"
    EXPECT_THAT(cluesOfCalfWith("art", away), ElementsAre(ElementsAre(0, 1, 2), ElementsAre(0)));
    EXPECT_THAT(cluesOfCalfWith("art", below), ElementsAre(ElementsAre(0, 2), ElementsAre(0)))
        << "the clue must fit half a cell";
    EXPECT_THAT(cluesOfCalfWith("cow", away), ElementsAre(ElementsAre(0, 2), ElementsAre(0)));
    EXPECT_THAT(cluesOfCalfWith("lowly", away), ElementsAre(ElementsAre(1, 2), ElementsAre(0)))
        << "\"lower\" is another form of \"lowly\"";
    EXPECT_THAT(cluesOfCalfWith("shin", away), ElementsAre(ElementsAre(1, 2), ElementsAre(1)));
    EXPECT_THAT(cluesOfCalfWith("one", away), ElementsAre(ElementsAre(0, 1, 2), ElementsAre(0)))
        << "clues may contain common short words";
    EXPECT_THAT(cluesOfCalfWith("yak", away), ElementsAre(ElementsAre(0, 1, 2), IsEmpty()))
        << "the clue list does not contain this word";
    EXPECT_THAT(selector.FindAllowedClues(
                    {.words = {{.answer = "also", .row = 1, .col = 1}, {.answer = "too", .row = 3, .col = 1}}}),
                ElementsAre(ElementsAre(1), ElementsAre(0)))
        << "a common short word must not be the whole clue";
}

TEST(ClueListTest, CluesMustFitTheirCell) {
    const auto allowedCluesOf = [](std::vector<std::string> clues, bool isShared) {
        const std::vector<CluedWord> words{{"toy", {"Child's joy"}}, {"twin", std::move(clues)}};
        const LevelWord twin{.answer = "twin", .row = 1, .col = 1};
        const LevelWord toy{.answer = "toy", .isVertical = true, .row = 2, .col = isShared ? 0 : 3};
        return ClueSelector(words, LongWords("")).FindAllowedClues({.words = {twin, toy}}).front();
    };
    const std::vector<std::string> clues{"One born with another", "Look-alike", "Double", "Birthday mate"};
    EXPECT_THAT(allowedCluesOf(clues, false), ElementsAre(0, 1, 2, 3));
    EXPECT_THAT(allowedCluesOf(clues, true), ElementsAre(1, 2, 3));
    EXPECT_THAT(allowedCluesOf({"Doppel-gangers", "Look-alike"}, true), ElementsAre(1))
        << "a clue of three lines does not fit half a cell";
    EXPECT_THAT(allowedCluesOf({"Incomprehensibilities", "One born with another"}, false), ElementsAre(1))
        << "the clue is too wide";
    EXPECT_THAT(allowedCluesOf({"Incomprehensibilities"}, false), ElementsAre(0))
        << "the only clue is used, though it is too wide";
    EXPECT_EQ(CountClueLines("Snow#man's nose"), 3) << "words are split only at marked positions";
}

} // namespace
} // namespace client
