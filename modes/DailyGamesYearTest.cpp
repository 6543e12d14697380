#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "modes/letter_challenge/VaravRules.h"
#include "modes/word_jumble/WordJumbleRules.h"
#include "platform/core/Dates.h"
#include "platform/core/TestTimeZone.h"
#include "simulation/CommandRunner.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

namespace {

/// Plays the letter challenge and the word jumble for many days, at random hours, some around midnight. Uses hints, and
/// keeps or loses streaks. Some commands are executed twice. Checks the coins and streaks against values that the test
/// calculates itself.
class DailyGames {
public:
    explicit DailyGames(int seed) : random(seed) {
        AddVaravCommands(commands);
        AddWordJumbleCommands(commands);
        IncTurnsCompletedForFeatures(*player, 100);
        InitializeExperiments(*player, "{}");
        GrantResource(*player, KnownETs::Coins, coins, {}, GrantContextType::Admin);
        coins = GetCoins(*player, {});
    }

    void Play(int days) {
        for (int day = 0; day < days && !testing::Test::HasFailure(); ++day) {
            SCOPED_TRACE(fmt::format("day {}", day));
            const std::chrono::minutes times[] = {1min, 9h, 20h, 23h + 58min};
            const Time local =
                platform::StartOf(std::chrono::year(2027) / 1 / 4) + std::chrono::days(day) + times[random.Next(4)];
            now = std::max(now, FromLocalTime(local));
            if (random.Next(5)) PlayLetters();
            if (random.Next(4)) PlayJumble();
            ASSERT_EQ(GetCoins(*player, now), coins);
        }
    }
    std::string Summarise() const {
        return fmt::format("{} days of letters, best streak {}, {} rounds of the jumble, {} coins", letterDays,
                           bestStreak, rounds, coins);
    }

private:
    PlayerCommandResult Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        auto result = RunCommand(commands, *player, command);
        EXPECT_TRUE(result.successful()) << result.ShortDebugString();
        return result;
    }
    /// Executes the command, sometimes twice, as if the first response had been lost.
    void RunPerhapsTwice(const PlayerCommand& command) {
        for (int times = random.Next(6) ? 1 : 2; times > 0; --times) Run(command);
    }

    void PlayLetters() {
        const int atRisk = VaravStreakAtRisk(*player, now);
        EXPECT_EQ(atRisk, VaravDay(now) == lastFullDay + 1 ? 0 : streak);
        const int price = VaravKeepStreakCost(*player, atRisk);
        const bool keeps = atRisk > 0 && price <= coins && random.Next(2);
        if (atRisk > 0) streak = keeps ? streak : 0;
        if (keeps) coins -= price;
        Run(CreateStartVaravCommand(VaravDay(now), "certain", {"nicer", "trace", "react", "nectar", "certain"}, keeps,
                                    keeps ? price : 0));
        const auto& state = player->record.varav_state();
        const int words = random.Next(5) ? 5 : 3; // sometimes the player stops early
        for (int slot = 0; slot < words; ++slot) {
            while (coins >= 5 && !random.Next(4) && !state.current_entered_words().contains(slot)) {
                Run(CreateHintVaravCommand(5));
                coins -= 5;
            }
            if (!state.current_entered_words().contains(slot))
                Run(CreateSubmitTurnVaravCommand(slot, state.current_words(slot)));
        }
        if (!AreVaravSlotsFull(*player)) return;
        RunPerhapsTwice(CreateCompleteVaravCommand());
        coins += 3;
        ++letterDays;
        bestStreak = std::max(bestStreak, ++streak);
        lastFullDay = VaravDay(now);
        EXPECT_EQ(state.streak(), streak);
        EXPECT_EQ(state.best_streak(), bestStreak);
    }

    void PlayJumble() {
        const Time week = WordJumbleWeekStart(now);
        if (week != lastWeek) completed.clear();
        puzzle += week != lastWeek;
        lastWeek = week;
        Run(CreateWordJumbleStartCommand());
        const auto& state = player->record.word_jumble_state();
        const int round = WordJumbleRound(now);
        EXPECT_EQ(state.puzzle_index(), puzzle);
        EXPECT_EQ(state.last_started_round_index(), round);
        EXPECT_EQ(state.completed_rounds_size(), int(completed.size()));
        if (coins >= 4 && !random.Next(3)) {
            Run(CreateWordJumbleHintCommand(random.Next(5), "e", 4));
            coins -= 4;
        }
        if (!random.Next(5)) return;   // sometimes the player does not find the word
        now += random.Next(10) * 1min; // midnight may pass here
        RunPerhapsTwice(CreateWordJumbleRoundCompleteCommand());
        completed.insert(round);
        coins += round == jumblePhraseRound ? 10 : 2;
        ++rounds;
    }

    const platform::TestTimeZone home{"Europe/Berlin"};
    client::Random random;
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(client::PackedTemplates());
    Time now;

    // --- Expected values, calculated by the test
    int coins = 200, streak = 0, bestStreak = 0, lastFullDay = -1, letterDays = 0, puzzle = -1, rounds = 0;
    Time lastWeek;
    std::set<int> completed;
};

const client::Trial year("daily_games", 60, 3000, [](int seed, int days) {
    DailyGames games(seed);
    games.Play(days);
    return games.Summarise();
});

} // namespace
} // namespace game
