#include "modes/wordly/WordlyRules.h"

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/ContentDates.h"
#include "modes/wordly/WordLists.h"
#include "platform/core/TestTimeZone.h"

#include <gmock/gmock.h>

namespace game {

namespace {

/// Returns the states as text: C for a letter at its correct position, i for one at another position, - for one that is
/// not in the word.
std::string StatesAsText(const WordlyLetterStates& states) {
    std::string text;
    for (const auto state : states) text += "-iC?"[int(state)];
    return text;
}

/// Evaluates a guess with a second, independent algorithm: each letter of the guess uses up a matching letter of the
/// word.
std::string ReferenceStates(std::string guess, std::string word) {
    std::string states(guess.size(), '-');
    for (size_t i = 0; i < guess.size(); ++i)
        if (guess[i] == word[i]) states[i] = 'C', word[i] = '.';
    for (size_t i = 0; i < guess.size(); ++i)
        if (const size_t index = word.find(guess[i]); states[i] == '-' && index != std::string::npos)
            states[i] = 'i', word[index] = '.';
    return states;
}

} // namespace

TEST(WordlyRulesTest, EachLetterOfTheWordMatchesOneOfTheGuess) {
    const struct {
        const char *word, *guess, *states;
    } cases[] = {{"apple", "pappy", "iiC--"}, {"crane", "nacre", "iiiiC"}, {"abbey", "bobby", "i-C-C"},
                 {"apple", "apple", "CCCCC"}, {"eerie", "geese", "-Ci-C"}, {"mango", "fifty", "-----"}};
    for (const auto& c : cases)
        EXPECT_EQ(StatesAsText(GetLetterStates(c.guess, c.word)), c.states) << c.guess << c.word;
}

TEST(WordlyRulesTest, AgreesWithASecondAlgorithm) {
    auto words = client::WordLists("en-US").Answers("easy");
    ASSERT_GE(words.size(), 1000u);
    words.resize(1000);
    for (const auto& word : words)
        for (const auto& guess : words)
            if (const auto states = StatesAsText(GetLetterStates(guess, word)); states != ReferenceStates(guess, word))
                FAIL() << guess << " for " << word << " was judged " << states;
}

TEST(WordlyRulesTest, HardBoardsRequireAllFoundLetters) {
    const struct {
        const char *name, *word, *previous, *guess;
        bool allowed;
    } cases[] = {
        {"no letter found", "mango", "fifty", "crane", true},
        {"found letter in the same place", "crane", "grape", "brace", true},
        {"found letter in another place", "crane", "crimp", "rocks", false},
        {"misplaced letter reused", "crane", "nymph", "brain", true},
        {"misplaced letter missing", "crane", "nymph", "crack", false},
        {"repeated letter reused too few times", "geese", "eerie", "green", false},
        {"repeated letter instead of another found one", "abide", "cable", "alarm", false},
    };
    for (const auto& c : cases) EXPECT_EQ(ReusesLetters(c.previous, c.guess, c.word), c.allowed) << c.name;
}

TEST(WordlyRulesTest, TheWordChangesAtTheSameLocalHour) {
    using namespace std::chrono_literals;
    WordlyTimeLimitedBoard board;
    board.set_duration(86400);
    const Time start = platform::StartOf(std::chrono::sys_days(2026y / 1 / 1)) + 8h;
    *board.mutable_start_date() = FromDateTime(start, DateType_Utc);
    EXPECT_FALSE(WordlyPeriodAt(board, start - 1s));
    EXPECT_EQ(WordlyPeriodAt(board, start)->number, 0);
    for (const int day : {1, 200, 4000}) { // the period must be exact to the second, even after years
        SCOPED_TRACE(day);
        const Time wordChange = start + std::chrono::days(day);
        EXPECT_EQ(WordlyPeriodAt(board, wordChange - 1s)->number, day - 1);
        EXPECT_EQ(WordlyPeriodAt(board, wordChange - 1s)->end, wordChange);
        EXPECT_EQ(WordlyPeriodAt(board, wordChange)->number, day);
    }

    const platform::TestTimeZone away("America/New_York");
    board.mutable_start_date()->set_type(DateType_Local);
    // The word now changes at 8:00 in New York. That is 13:00 UTC in winter and 12:00 UTC in summer.
    const Time winter = start + 5h, summer = start + std::chrono::days(180) + 4h;
    EXPECT_FALSE(WordlyPeriodAt(board, winter - 1s));
    EXPECT_EQ(WordlyPeriodAt(board, winter)->number, 0);
    EXPECT_EQ(WordlyPeriodAt(board, summer - 1s)->number, 179);
    EXPECT_EQ(WordlyPeriodAt(board, summer)->number, 180);
    EXPECT_EQ(WordlyPeriodAt(board, summer)->start, summer);
}

TEST(WordPackerTest, ReportsErrorsAndWritesOnlyValidLists) {
    const client::TempFolder words, packed;
    for (const auto& [file, list] : {std::pair("all_words.txt", "crane\nslate\nslate\nCRANE\n"),
                                     {"struck.txt", "slate\n"},
                                     {"easy.txt", "mango\nslate\n"},
                                     {"hard.txt", "crane\n"}})
        ASSERT_TRUE(client::WriteAllText(words / file, list));
    EXPECT_THAT(client::PackWords(words.Path(), packed.Path()),
                testing::UnorderedElementsAre(
                    "all_words.txt: \"slate\" is listed twice",
                    "all_words.txt: \"CRANE\" is not a word of five lowercase letters",
                    "easy.txt: \"mango\" would not be accepted as a guess", "easy.txt: \"slate\" is excluded",
                    "easy.txt: fewer words than a year has days", "hard.txt: fewer words than a year has days"));
    EXPECT_TRUE(std::filesystem::is_empty(packed.Path())) << "invalid input writes no files";

    std::map<std::string, std::string> lists;
    for (int day = 0; day < 365; ++day)
        for (const char* name : {"easy", "hard"}) {
            const std::string word = fmt::format("{:.3}{}{}\n", name, char('a' + day / 26), char('a' + day % 26));
            lists[name] += word;
            lists["all_words"] += word;
        }
    for (const auto& [name, list] : lists) ASSERT_TRUE(client::WriteAllText(words / (name + ".txt"), list));
    EXPECT_THAT(client::PackWords(words.Path(), packed.Path()), testing::IsEmpty());
    for (const char* name : {"easy", "hard"})
        EXPECT_EQ(client::ReadAllText(packed / name), lists[name]) << "the answers keep their order";
    EXPECT_EQ(client::ReadAllText(packed / "all_words"), lists["easy"] + lists["hard"]) << "all words are sorted";
}

} // namespace game
