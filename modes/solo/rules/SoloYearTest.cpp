#include "app/util/TempFolder.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/PackedContent.h"
#include "content/TestTemplates.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "levels/SoloLevels.h"
#include "modes/solo/rules/SoloCommands.h"
#include "modes/solo/rules/SoloLetters.h"
#include "modes/solo/rules/SoloMonth.h"
#include "modes/solo/rules/SoloTime.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/PuzzleDates.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

namespace {

constexpr int replayPrice = 10;

/// Plays the game's real boards in a time zone with daylight saving time.
class SoloDays {
public:
    explicit SoloDays(int seed) : random(seed) {
        if (!levels->Init().Result()) throw std::runtime_error("there are no levels");
        AddSoloCommands(commands);
        AddFlagCommands(commands);
        AddResourceCommands(commands);
        InitializeExperiments(*player, "{}");
        player->experiments->ReceiveTarnwickConfig({{"solo_meta", "2"}});
        GrantResource(*player, KnownETs::Coins, 300, {}, GrantContextType::Admin);
        for (const int etid : {KnownETs::Coins, KnownETs::SoloPowerupRevealHint, KnownETs::SoloPowerupRevealLetters5})
            expectedStock[etid] = GetResourceValue(*player, etid, {});
    }

    void Play(int days) {
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            SCOPED_TRACE(fmt::format("day {}", day));
            if (random.Next(6) == 0) continue;
            const Time times[] = {Time(1s), Time(9h), Time(20h), Time(23h + 58min)};
            const Time local = platform::StartOf(std::chrono::year(2028) / 1 / 20) + std::chrono::days(day) +
                               times[random.Next(4)].time_since_epoch();
            now = std::max(now, FromLocalTime(local));
            PlayToday();
        }
    }

    std::string Summarise() const {
        return fmt::format("{} boards, best streak {}, {} coins, {} bytes", boards, bestStreak, GetCoins(*player, now),
                           player->record.ByteSizeLong());
    }

private:
    int Today() const { return LocalDayNumber(now); }
    /// Returns the year and month of a day as one number, e.g. 202802 for February 2028.
    static int MonthOf(int day) {
        const auto date = std::chrono::year_month_day(platform::DayOf(DateOfSoloDay(day)));
        return int(date.year()) * 100 + int(unsigned(date.month()));
    }
    const SoloGameMetaState& Meta() const { return player->record.solo_game_state().meta_state(); }

    PlayerCommandResult Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        auto result = RunCommand(commands, *player, command);
        EXPECT_TRUE(result.successful()) << result.error_message();
        return result;
    }

    void PlayToday() {
        AnswerForStreak();
        Solve(Today());
        while (random.Next(4) == 0 && expectedStock[KnownETs::Coins] >= replayPrice) {
            Run(CreateGrantResourceCommand(KnownETs::Coins, -replayPrice, "another try"));
            expectedStock[KnownETs::Coins] -= replayPrice;
            int first = Today();
            while (MonthOf(first - 1) == MonthOf(Today())) --first;
            Solve(random.Next(first, Today() + 1));
        }
        if (random.Next(2)) ClaimChests();
        CheckExpectedValues();
    }

    void Solve(int day) {
        // Claims the chests of the old month now, since the first board of a new month resets the stars that open them.
        if (month != MonthOf(day)) ClaimChests();
        const bool isOfToday = day == Today();
        static constexpr const char* difficulties[] = {"Easy", "Medium", "Hard"};
        const std::string difficulty = difficulties[random.Next(3)];
        auto board = levels->CreateSoloGameForDifficulty(difficulty, playedLevels);
        ASSERT_TRUE(board);
        CheckLevelIsUnseen(difficulty, board->level_template_id());
        Run(CreateSoloGamePlayCommand(day, difficulty, std::move(board)));

        const SoloBoardId id{SoloBoard::Normal, day};
        const auto* limits = SoloStarLimits(*player, difficulty);
        const int stars = random.Next(1, 4);
        const int seconds = stars == 3   ? limits->time_limit_3_stars_seconds() - 5
                            : stars == 2 ? limits->time_limit_2_stars_seconds() - 5
                                         : limits->time_limit_2_stars_seconds() + 5;
        Run(CreateSoloGameBeginTimerCommand(id));
        if (random.Next(3) == 0) UseHint(id);
        now += std::chrono::seconds(seconds);
        const auto findBoard = [&] { return FindSoloBoard(std::as_const(player->record), id); };
        for (int cell = 0; cell < findBoard()->rows() * findBoard()->cols(); ++cell)
            if (const auto& state = CellAt(*findBoard(), cell); IsLetterCell(state) && !state.islocked())
                Run(CreateSoloGameEnterLetterCommand(id, cell, std::string(state.correct_letter()), false));
        ASSERT_TRUE(findBoard()->is_complete());
        EXPECT_EQ(findBoard()->stars_earned(), stars);
        ++boards;
        CountExpected(day, stars, isOfToday);
    }

    /// Checks that no level repeats before all levels of its difficulty were played.
    void CheckLevelIsUnseen(const std::string& difficulty, const std::string& level) {
        auto& seen = seenLevels[difficulty];
        if (seen.size() == levels->KnownLevelsByDifficulty.at(difficulty).size()) seen.clear();
        EXPECT_TRUE(seen.insert(level).second) << level;
        playedLevels.insert(playedLevels.begin(), level);
    }

    void UseHint(SoloBoardId id) {
        const auto& board = *FindSoloBoard(std::as_const(player->record), id);
        const auto cells = CellsOf(board, board.hints(random.Next(board.hints_size())));
        const int etid = KnownETs::SoloPowerupRevealHint;
        if (expectedStock[etid] == 0) return;
        Run(CreateSoloGameUsePowerupCommand(etid, id, cells, false, "trial"));
        --expectedStock[etid];
    }

    void ClaimChests() {
        if (!HasUnseenSoloStars(player->record)) return;
        Run(CreateSoloGameMetaStarsCommand(Meta().current_month()));
        const auto& tuning = *SoloMonthTuning(*player);
        const int daysInMonth = DaysInMonth(month / 100, month % 100);
        for (const auto& [starsNeeded, rewards] : {std::pair(10, &tuning.first_chest_rewards()),
                                                   {daysInMonth, &tuning.one_star_rewards()},
                                                   {2 * daysInMonth, &tuning.two_star_rewards()},
                                                   {3 * daysInMonth, &tuning.three_star_rewards()}}) {
            if (StarsOfMonth() < starsNeeded || !openedChests.insert(starsNeeded).second) continue;
            for (const auto& grant : *rewards) expectedStock[grant.grant_subject_id()] += grant.grant_amount();
        }
    }

    void AnswerForStreak() {
        const int lapsed = SoloStreakToKeep(player->record, now);
        const bool shouldAsk = streak > 0 && Today() >= streakEnds && lastStreakDay > refusedDay;
        EXPECT_EQ(lapsed, shouldAsk ? streak : 0);
        if (lapsed == 0) return;
        const int price = SoloKeepStreakPrice(*player, lapsed).coins;
        const bool isKept = expectedStock[KnownETs::Coins] >= price && random.Next(2) == 0;
        Run(CreateSoloGameKeepStreakCommand(isKept, isKept ? price : 0));
        if (isKept) {
            expectedStock[KnownETs::Coins] -= price;
            streakEnds = Today() + 2;
        } else {
            refusedDay = lastStreakDay;
        }
    }

    // --- Expected values, calculated from the rules that players see

    void CountExpected(int day, int earned, bool wasOfToday) {
        if (std::exchange(month, MonthOf(day)) != MonthOf(day)) {
            starsByDay.clear();
            openedChests.clear();
        }
        starsByDay[day] = std::max(starsByDay[day], earned);
        if (!wasOfToday || lastStreakDay == day) return;
        streak = day < streakEnds ? streak + 1 : 1;
        bestStreak = std::max(bestStreak, streak);
        lastStreakDay = day;
        streakEnds = day + 2;
    }

    int StarsOfMonth() const {
        int total = 0;
        for (const auto& [day, best] : starsByDay) total += best;
        return total;
    }

    void CheckExpectedValues() {
        EXPECT_EQ(Meta().current_month_stars(), StarsOfMonth());
        if (Today() < streakEnds) EXPECT_EQ(Meta().current_streak(), streak);
        for (const auto& [etid, amount] : expectedStock)
            EXPECT_EQ(GetResourceValue(*player, etid, now), amount) << etid;
    }

    const platform::TestTimeZone home{"Europe/Berlin"};
    client::Random random;
    client::TempFolder folder;
    const std::shared_ptr<client::QuibbletLevelTemplateManager> levels =
        std::make_shared<client::QuibbletLevelTemplateManager>(client::PackedContentFolder(), folder.Path(), random);
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(client::PackedTemplates());
    CommandTable commands;
    CommandStamps stamps;
    Time now;

    int boards = 0, month = 0, bestStreak = 0;
    int streak = 0, streakEnds = 0, lastStreakDay = 0, refusedDay = 0;
    std::map<int, int> starsByDay; // the most stars earned on each day's board
    std::set<int> openedChests;    // chests already opened this month
    std::map<int, int> expectedStock;
    std::map<std::string, std::set<std::string>> seenLevels;
    std::vector<std::string> playedLevels; // levels already played, the latest first
};

const client::Trial soloDays("solo_puzzles", 70, 366, [](int seed, int rounds) {
    SoloDays days(seed);
    days.Play(rounds);
    return days.Summarise();
});

} // namespace

} // namespace game
