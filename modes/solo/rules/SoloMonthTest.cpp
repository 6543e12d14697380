#include "modes/solo/rules/TestSoloPlayer.h"
#include "platform/core/TestTimeZone.h"
#include "progression/session/SessionCommands.h"
#include "state/PuzzleDates.h"

namespace game {

using namespace std::chrono_literals;

class SoloMonthTest : public SoloRulesTest {
protected:
    void SetStars(int stars) {
        player->record.mutable_solo_game_state()->mutable_meta_state()->set_current_month_stars(stars);
    }
    std::string AnswerStreakOffer(bool accepted, int coins = 0) {
        return Error(CreateSoloGameKeepStreakCommand(accepted, coins));
    }
    int Streak() const { return Meta().current_streak(); }
    int StreakToKeep() const { return SoloStreakToKeep(player->record, now); }
};

TEST_F(SoloMonthTest, DaysAreCountedByTheCalendar) {
    EXPECT_EQ(DayNumberOf(platform::StartOf(2024y / 2 / 29)), 789);
    EXPECT_EQ(DateOfSoloDay(789), platform::StartOf(2024y / 2 / 29));
    EXPECT_EQ(DaysInMonth(2024, 2), 29);
    EXPECT_EQ(DaysInMonth(2023, 2), 28);
}

TEST_F(SoloMonthTest, ChestsOpenWithTheStarsOfTheMonth) {
    GoTo(2024y / 2 / 20);
    Solve();
    const auto claim = [&] { return Run(CreateSoloGameMetaStarsCommand(Meta().current_month())); };
    // 29 stars reach the first two chests at once.
    for (const auto& [stars, coins] : {std::pair(29, 11), {57, 0}, {58, 100}, {87, 1000}}) {
        SetStars(stars);
        const int before = Coins();
        claim();
        EXPECT_EQ(Coins(), before + coins) << stars;
        EXPECT_EQ(claim().error_message(), "solo meta seen stars not less than current stars");
    }
    EXPECT_EQ(Coins(), 1111);
    SetStars(90);
    EXPECT_TRUE(claim().solo_game_meta_stars_result().rewards().empty());
}

TEST_F(SoloMonthTest, ANewMonthClearsTheOldOne) {
    GoTo(2024y / 2 / 29);
    Solve();
    GoTo(2024y / 3 / 1);
    Solve(100s);
    EXPECT_EQ(Meta().current_month_stars(), 2);
    EXPECT_EQ(Meta().attempts_per_day_size(), 1);
    EXPECT_EQ(player->record.solo_game_state().day_states_size(), 1);
    EXPECT_EQ(SoloStarsOfMonth(*player, now), 2);
    GoTo(2024y / 4 / 1);
    EXPECT_EQ(SoloStarsOfMonth(*player, now), 0);
    for (const int month : {4, 5}) {
        GoTo(2024y / month / 1);
        Solve();
        SetStars(93);
        const int before = Coins();
        Run(CreateSoloGameMetaStarsCommand(Meta().current_month()));
        EXPECT_EQ(Coins(), before + 1111) << "the chests of each month are paid";
    }
    GoTo(2025y / 5 / 1);
    Solve();
    EXPECT_EQ(Meta().current_month_stars(), 3) << "stars of the same month of last year do not count";
}

TEST_F(SoloMonthTest, AMonthContinuesAfterTheClockWasWrong) {
    GoTo(2024y / 2 / 20);
    Solve();
    SetStars(61);
    const auto claim = [&] { return Error(CreateSoloGameMetaStarsCommand(Meta().current_month())); };
    EXPECT_EQ(claim(), "");
    GoTo(2024y / 3 / 4);
    Solve();
    GoTo(2024y / 2 / 21);
    Begin();
    EXPECT_EQ(Meta().current_month_stars(), 61);
    EXPECT_EQ(claim(), "solo meta seen stars not less than current stars") << "the chests were already paid";
    EXPECT_EQ(Coins(), 111);
    Solve();
    GoTo(2024y / 3 / 5);
    Begin();
    EXPECT_EQ(StreakToKeep(), 2) << "the streak is the one of February";
    EXPECT_EQ(Meta().current_month_stars(), 3) << "the stars won on 4 March are kept";
}

TEST_F(SoloMonthTest, CountsBoardsFromBeforeTheCalendarWasEnabled) {
    SetMeta(0);
    GoTo(2024y / 2 / 27);
    Solve();
    GoTo(2024y / 3 / 2);
    Solve();
    EXPECT_FALSE(player->record.solo_game_state().has_meta_state());
    EXPECT_EQ(Error(CreateSoloGamePlayCommand(id.day, "Easy", {})),
              fmt::format("solo game already complete for day index {}", id.day));
    SetMeta(1);
    GoTo(2024y / 3 / 3);
    Begin();
    EXPECT_EQ(Meta().current_month_stars(), 3);
    EXPECT_EQ(Meta().attempts_per_day_size(), 2);
    id.day = 5;
    EXPECT_EQ(Error(CreateSoloGamePlayCommand(id.day, "Easy", {})), "no solo state created for 5");
    EXPECT_EQ(Meta().current_month().month(), 3); // the command was rejected, so the record must be unchanged
}

TEST_F(SoloMonthTest, AStreakCountsDaysAndLapses) {
    GoTo(2024y / 2 / 28);
    Solve();
    Solve(); // solves the same day's board again
    EXPECT_EQ(Streak(), 1);
    GoTo(2024y / 2 / 29);
    Solve();
    GoTo(2024y / 3 / 1, 23h + 59min);
    EXPECT_EQ(StreakToKeep(), 0);
    Solve();
    EXPECT_EQ(Streak(), 3);
    GoTo(2024y / 3 / 3);
    EXPECT_EQ(StreakToKeep(), 3); // a day was missed, so the streak has lapsed
    Solve();
    EXPECT_EQ(Streak(), 1);
    EXPECT_EQ(StreakToKeep(), 0);
    EXPECT_EQ(AnswerStreakOffer(true), "no previous streak to keep");
}

TEST_F(SoloMonthTest, AWrongClockBreaksNoStreak) {
    for (const auto today : {2024y / 2 / 20, 2024y / 2 / 21, 2030y / 1 / 1, 2024y / 2 / 22}) {
        GoTo(today);
        Solve();
    }
    EXPECT_EQ(Streak(), 3);
    GoTo(2024y / 2 / 24);
    EXPECT_EQ(StreakToKeep(), 3) << "the player has missed a day";
}

TEST_F(SoloMonthTest, ADayWithAWrongClockCountsForTheStreak) {
    for (const auto today : {2024y / 2 / 20, 2024y / 2 / 21, 2030y / 1 / 1, 2024y / 2 / 23, 2030y / 2 / 2}) {
        GoTo(today);
        // The streak has lapsed only because the clock is wrong. The player declines the offer to keep it.
        if (today.year() == 2030y) EXPECT_EQ(AnswerStreakOffer(false), "");
        Solve();
        EXPECT_EQ(Streak(), today == 2024y / 2 / 23 ? 3 : today == 2024y / 2 / 21 ? 2 : 1);
    }
    GoTo(2024y / 2 / 27);
    Begin();
    EXPECT_EQ(StreakToKeep(), 3) << "the streak can be kept, though the player has missed days";
    EXPECT_EQ(AnswerStreakOffer(true), "");
    Solve();
    EXPECT_EQ(Streak(), 4);
}

TEST_F(SoloMonthTest, TravelAcrossTimeZonesKeepsTheStreak) {
    {
        const platform::TestTimeZone losAngeles("America/Los_Angeles");
        GoTo(2024y / 2 / 27, 22h);
        Solve();
    }
    now += 13h;
    {
        const platform::TestTimeZone auckland("Pacific/Auckland");
        id.day = LocalDayNumber(now);
        EXPECT_EQ(id.day, DayNumberOf(platform::StartOf(2024y / 2 / 29)));
        EXPECT_EQ(StreakToKeep(), 0) << "the 28th was skipped by travelling, not missed";
        Solve();
        EXPECT_EQ(Streak(), 2);
        GoTo(2024y / 3 / 1, 10h);
        Solve();
        EXPECT_EQ(Streak(), 3);
    }
    const platform::TestTimeZone losAngeles("America/Los_Angeles");
    id.day = LocalDayNumber(now);
    EXPECT_EQ(id.day, DayNumberOf(platform::StartOf(2024y / 2 / 29)));
    Solve();
    EXPECT_EQ(Streak(), 3) << "a repeated date counts once";
    GoTo(2024y / 3 / 1);
    Begin();
    EXPECT_EQ(Meta().current_month_stars(), 3) << "only the stars of 1 March";
}

TEST_F(SoloMonthTest, CrossingTheDateLineBreaksNoStreak) {
    AddSessionCommands(commands);
    {
        const platform::TestTimeZone home("Pacific/Auckland");
        GoTo(2024y / 6 / 8, 20h);
        Solve();
    }
    {
        const platform::TestTimeZone away("America/Los_Angeles");
        now = At(2024y / 6 / 8); // after travelling west, the player has the same local date again
        Run(CreateStartSessionCommand());
    }
    const platform::TestTimeZone home("Pacific/Auckland");
    GoTo(2024y / 6 / 10, 8h);
    Run(CreateStartSessionCommand());
    Solve();
    EXPECT_EQ(Streak(), 2) << "the 9th was skipped by travelling, not missed";
}

TEST_F(SoloMonthTest, ABoardCountsForTheDayOnWhichItWasBegun) {
    GoTo(2024y / 2 / 28);
    Solve();
    GoTo(2024y / 2 / 29, 23h + 59min);
    Solve(5min);
    EXPECT_EQ(Streak(), 2);
    EXPECT_EQ(StreakToKeep(), 0) << "no day was missed";
    GoTo(2024y / 3 / 1);
    Solve();
    EXPECT_EQ(Streak(), 3);
}

TEST_F(SoloMonthTest, CompletingAnOldBoardKeepsAPaidStreak) {
    GoTo(2024y / 3 / 1);
    Solve();
    GoTo(2024y / 3 / 2);
    Solve();
    GrantResource(*player, KnownETs::Coins, 12, now, GrantContextType::Admin);
    GoTo(2024y / 3 / 3);
    Begin();
    Run(CreateSoloGameBeginTimerCommand(id));
    now = At(2024y / 3 / 9);
    // Before a player can continue an old board, the screen offers to keep the streak for coins. This player accepts.
    EXPECT_EQ(AnswerStreakOffer(true, 10), "");
    EXPECT_EQ(StreakToKeep(), 0);
    for (const auto& [cell, letter] : {std::pair(C, "c"), {A, "a"}, {T, "t"}, {U, "u"}, {P, "p"}, {A2, "a"}, {N, "n"}})
        Enter(cell, letter);
    EXPECT_EQ(StreakToKeep(), 0) << "the player has just paid to keep the streak";
    EXPECT_FALSE(HasSoloStreakLapsed(player->record, now));
    GoTo(2024y / 3 / 9);
    Solve();
    EXPECT_EQ(Streak(), 3);
}

TEST_F(SoloMonthTest, ADeclinedStreakIsNotOfferedAgainAfterAnOldBoard) {
    GoTo(2024y / 3 / 1);
    Solve();
    GoTo(2024y / 3 / 2);
    Solve();
    GoTo(2024y / 3 / 3);
    Begin();
    Run(CreateSoloGameBeginTimerCommand(id));
    now = At(2024y / 3 / 9);
    EXPECT_EQ(AnswerStreakOffer(false), "");
    for (const auto& [cell, letter] : {std::pair(C, "c"), {A, "a"}, {T, "t"}, {U, "u"}, {P, "p"}, {A2, "a"}, {N, "n"}})
        Enter(cell, letter);
    EXPECT_EQ(StreakToKeep(), 0);
}

TEST_F(SoloMonthTest, ALapsedStreakCanBeKeptAfterOldBoards) {
    GoTo(2024y / 3 / 1);
    Solve();
    GoTo(2024y / 3 / 2);
    Solve();
    GrantResource(*player, KnownETs::Coins, 10, now, GrantContextType::Admin);
    GoTo(2024y / 3 / 9);
    for (const int dayOfMonth : {5, 6, 7}) { // old boards do not change the streak that can be kept
        id.day = DayNumberOf(platform::StartOf(2024y / 3 / dayOfMonth));
        Solve();
        EXPECT_EQ(StreakToKeep(), 2);
    }
    EXPECT_EQ(AnswerStreakOffer(true, 11), "not enough coins to keep streak");
    EXPECT_EQ(AnswerStreakOffer(true, 10), "");
    EXPECT_EQ(Coins(), 0);
    EXPECT_EQ(Streak(), 2);
    EXPECT_EQ(StreakToKeep(), 0);
    GoTo(2024y / 3 / 9);
    Solve();
    EXPECT_EQ(Streak(), 3);

    GoTo(2024y / 3 / 20);
    EXPECT_EQ(AnswerStreakOffer(false), "");
    EXPECT_EQ(StreakToKeep(), 0);
    EXPECT_EQ(AnswerStreakOffer(true), "offered keep for same day");
}

TEST_F(SoloMonthTest, LongerStreaksCostMoreToKeep) {
    const auto price = [&](int streak) { return SoloKeepStreakPrice(*player, streak); };
    EXPECT_EQ(price(3).coins, 10);
    EXPECT_TRUE(price(3).allowsVideo);
    EXPECT_EQ(price(4).coins, 15);
    EXPECT_EQ(price(400).coins, 15);
    EXPECT_FALSE(price(400).allowsVideo);
}

} // namespace game
