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

/// Plays the letter challenge and the word jumble for many days, and checks the coins and streaks.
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
            const std::chrono::minutes playTimes[] = {1min, 9h, 20h, 23h + 58min};
            const Time local =
                platform::StartOf(std::chrono::year(2027) / 1 / 4) + std::chrono::days(day) + playTimes[random.Next(4)];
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
        const int streakAtRisk = VaravStreakAtRisk(*player, now);
        EXPECT_EQ(streakAtRisk, VaravDay(now) == lastCompletedDay + 1 ? 0 : streak);
        const int price = VaravKeepStreakCost(*player, streakAtRisk);
        const bool keepsStreak = streakAtRisk > 0 && price <= coins && random.Next(2);
        if (streakAtRisk > 0) streak = keepsStreak ? streak : 0;
        if (keepsStreak) coins -= price;
        Run(CreateStartVaravCommand(VaravDay(now), "certain", {"nicer", "trace", "react", "nectar", "certain"},
                                    keepsStreak, keepsStreak ? price : 0));
        const auto& state = player->record.varav_state();
        const int wordCount = random.Next(5) ? 5 : 3; // sometimes the player stops early
        for (int slot = 0; slot < wordCount; ++slot) {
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
        lastCompletedDay = VaravDay(now);
        EXPECT_EQ(state.streak(), streak);
        EXPECT_EQ(state.best_streak(), bestStreak);
    }

    void PlayJumble() {
        const Time week = WordJumbleWeekStart(now);
        if (week != lastWeek) completedRounds.clear();
        puzzleIndex += week != lastWeek;
        lastWeek = week;
        Run(CreateWordJumbleStartCommand());
        const auto& state = player->record.word_jumble_state();
        const int round = WordJumbleRound(now);
        EXPECT_EQ(state.puzzle_index(), puzzleIndex);
        EXPECT_EQ(state.last_started_round_index(), round);
        EXPECT_EQ(state.completed_rounds_size(), int(completedRounds.size()));
        if (coins >= 4 && !random.Next(3)) {
            Run(CreateWordJumbleHintCommand(random.Next(5), "e", 4));
            coins -= 4;
        }
        if (!random.Next(5)) return;   // sometimes the player does not find the word
        now += random.Next(10) * 1min; // midnight may pass here
        RunPerhapsTwice(CreateWordJumbleRoundCompleteCommand());
        completedRounds.insert(round);
        coins += round == jumblePhraseRound ? 10 : 2;
        ++rounds;
    }

    const platform::TestTimeZone timeZone{"Europe/Berlin"};
    client::Random random;
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(client::PackedTemplates());
    Time now;

    // --- Expected values, calculated by the test
    int coins = 200, streak = 0, bestStreak = 0, lastCompletedDay = -1, letterDays = 0, puzzleIndex = -1, rounds = 0;
    Time lastWeek;
    std::set<int> completedRounds;
};

const client::Trial dailyGames("daily_games", 60, 3000, [](int seed, int days) {
    DailyGames games(seed);
    games.Play(days);
    return games.Summarise();
});

} // namespace
} // namespace game
