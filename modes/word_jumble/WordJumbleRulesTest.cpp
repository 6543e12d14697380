#include "modes/word_jumble/WordJumbleRules.h"
#include "modes/word_jumble/WordJumbleData.h"

#include "app/util/GameFile.h"
#include "app/util/TempFolder.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "simulation/CommandRunner.h"
#include "state/Resources.h"

#include <gmock/gmock.h>

namespace game {

using namespace std::chrono_literals;

/// Tests the rules with a reward of 5 coins for a word and 30 coins for the phrase.
class WordJumbleRulesTest : public testing::Test {
protected:
    WordJumbleRulesTest() {
        AddWordJumbleCommands(commands);
        templates->Add(KnownETs::FeatureWordJumble, "e_jumble", R"({"wordJumble": {
            "roundRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5}],
            "puzzleRewards": [{"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 30}]}})");
        templates->Add(KnownETs::Coins, "e_coins",
                       R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 1000}})");
    }

    /// Returns the time at a local date and time of day.
    static Time LocalTimeAt(std::chrono::sys_days day, std::chrono::minutes time = 12h) {
        return FromLocalTime(platform::StartOf(day) + time);
    }
    void Run(PlayerCommand command, Time now) {
        stamps.Stamp(command, now);
        const auto result = RunCommand(commands, *player, command);
        EXPECT_TRUE(result.successful()) << result.ShortDebugString();
    }
    const WordJumbleState& Week() const { return player->record.word_jumble_state(); }

    const platform::TestTimeZone home{"Europe/Berlin"};
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
};

// Daylight saving time begins on the Sunday of this week.
constexpr auto monday = std::chrono::sys_days(std::chrono::year(2027) / 3 / 22);

TEST_F(WordJumbleRulesTest, RoundsFollowLocalWeekdays) {
    // Daylight saving time ends on the Sunday of this week.
    const auto autumn = std::chrono::sys_days(std::chrono::year(2027) / 10 / 25);
    const struct {
        const char* name;
        Time now;
        int round;
    } cases[] = {{"Monday's first minute", LocalTimeAt(monday, 0min), 0},
                 {"Monday's last minute", LocalTimeAt(monday, 23h + 59min), 0},
                 {"Saturday", LocalTimeAt(monday + std::chrono::days(5)), 5},
                 {"Sunday", LocalTimeAt(monday + std::chrono::days(6)), 6},
                 {"extra hour at the end of summer time", LocalTimeAt(autumn + std::chrono::days(6), 23h + 30min), 6}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(WordJumbleRound(c.now), c.round);
        EXPECT_LE(WordJumbleWeekStart(c.now), c.now);
    }
    EXPECT_EQ(NextWordJumbleRound(LocalTimeAt(monday, 23h + 59min)) - LocalTimeAt(monday, 23h + 59min), 1min);
}

TEST_F(WordJumbleRulesTest, AWeekContinuesAfterAWrongClock) {
    Run(CreateWordJumbleStartCommand(), LocalTimeAt(monday));
    Run(CreateWordJumbleSetLetterCommand("a", 0), LocalTimeAt(monday));
    Run(CreateWordJumbleStartCommand(), LocalTimeAt(monday + std::chrono::days(14)));
    EXPECT_EQ(Week().puzzle_index(), 1);
    EXPECT_TRUE(Week().letters_entered().empty());
    Run(CreateWordJumbleStartCommand(), LocalTimeAt(monday, 13h));
    EXPECT_EQ(Week().puzzle_index(), 0);
    ASSERT_EQ(Week().letters_entered_size(), 1);
    EXPECT_EQ(Week().letters_entered(0), "a");
}

TEST_F(WordJumbleRulesTest, ARoundMayBeCompletedAfterMidnight) {
    const Time sunday = LocalTimeAt(monday + std::chrono::days(6), 23h + 58min), afterMidnight = sunday + 5min;
    Run(CreateWordJumbleStartCommand(), sunday);
    Run(CreateWordJumbleSetLetterCommand("a", 0), afterMidnight);
    Run(CreateWordJumbleRoundCompleteCommand(), afterMidnight);
    EXPECT_TRUE(IsJumbleRoundCompleted(Week(), jumblePhraseRound));
    EXPECT_EQ(GetCoins(*player, afterMidnight), 30);
    Run(CreateWordJumbleRoundCompleteCommand(), afterMidnight);
    EXPECT_EQ(GetCoins(*player, afterMidnight), 30) << "each round is paid once";

    Run(CreateWordJumbleStartCommand(), afterMidnight);
    EXPECT_EQ(Week().puzzle_index(), 1);
    EXPECT_TRUE(Week().letters_entered().empty());
    Run(CreateWordJumbleRoundCompleteCommand(), afterMidnight);
    EXPECT_EQ(GetCoins(*player, afterMidnight), 35);
}

TEST_F(WordJumbleRulesTest, AChangedTimeZoneKeepsTheWeek) {
    {
        const platform::TestTimeZone foreignTimeZone("Pacific/Kiritimati");
        Run(CreateWordJumbleStartCommand(), LocalTimeAt(monday));
        Run(CreateWordJumbleRoundCompleteCommand(), LocalTimeAt(monday));
    }
    for (const char* zone : {"Pacific/Pago_Pago", "Europe/Berlin", "Pacific/Kiritimati"}) {
        SCOPED_TRACE(zone);
        const platform::TestTimeZone foreignTimeZone(zone);
        Run(CreateWordJumbleStartCommand(), LocalTimeAt(monday + std::chrono::days(3)));
        EXPECT_EQ(Week().puzzle_index(), 0);
        EXPECT_TRUE(IsJumbleRoundCompleted(Week(), 0));
    }
    Run(CreateWordJumbleStartCommand(), LocalTimeAt(monday + std::chrono::days(30)));
    EXPECT_EQ(Week().puzzle_index(), 1) << "missed weeks use up no puzzle";
}

} // namespace game

namespace client {

TEST(WordJumbleDataTest, ReadsAWeek) {
    const std::string words = "Piano camEl Cactus tigEr anchor Otter";
    const auto data = ReadWordJumbleData("a p iece|Some of it|not|pie|" + words + "\n");
    ASSERT_TRUE(data) << data.error();
    EXPECT_EQ(data->puzzles[0].LettersToCollect(), "peceo");
    EXPECT_EQ(data->puzzles[0].PhraseLetters(), "apiece");
    for (const auto& line :
         {"a|b|c|" + words, std::string("a|b|c|d|Piano"), "A b|b|c|d|" + words, "a|b|c|d|x" + words + "s!"})
        EXPECT_FALSE(ReadWordJumbleData(line)) << line;
}

TEST(WordJumblePackerTest, ReportsUnsolvableWeeks) {
    const TempFolder words, assets, packed;
    const auto pack = [&](const std::string& weeks) {
        EXPECT_TRUE(WriteAllText(words / "jumble_weeks.txt", weeks));
        return PackWordJumble(words.Path(), assets.Path(), packed.Path());
    };
    const std::string rest = "|Some of it|not|pie|Piano camEl Cactus tigEr anchor Otter\n";
    const auto errors = pack("a piece" + rest + "peo ce" + rest);
    EXPECT_THAT(errors, testing::IsSupersetOf({"\"a piece\" is not made of the letters of its words",
                                               "\"peo ce\" repeats \"piano\" within a year",
                                               "Art/Jumble/piano: there is no such picture",
                                               "jumble_weeks.txt: fewer weeks than three years have"}));
    EXPECT_THAT(errors, testing::Not(testing::Contains("\"peo ce\" is not made of the letters of its words")));
    EXPECT_TRUE(std::filesystem::is_empty(packed.Path())) << "invalid input writes no files";

    std::filesystem::create_directories(assets / "Art/Jumble/Phrases");
    std::ofstream(assets / "Art/Jumble/Phrases/pie.svg");
    std::string weeks;
    for (int week = 0; week < 3 * 52; ++week) {
        weeks += "aa aaaa|All of it|not|pie|";
        for (int day = 0; day < 6; ++day) {
            const int number = week % 52 * 6 + day; // the same words repeat after 52 weeks
            const std::string suffix{'b', 'b', char('a' + number / 26), char('a' + number % 26)};
            std::ofstream(assets / ("Art/Jumble/a" + suffix + ".svg"));
            weeks += "A" + suffix + (day < 5 ? " " : "\n");
        }
    }
    EXPECT_THAT(pack(weeks), testing::IsEmpty());
    EXPECT_EQ(ReadAllText(packed / wordJumbleFile), weeks);
}

} // namespace client
