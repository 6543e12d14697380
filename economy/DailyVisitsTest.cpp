// Simulates daily visits and counts the resources earned, by source. The tests cover 30 days; `tools/trial` covers a
// year.
#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "economy/daily_bonus/DailyBonus.h"
#include "economy/daily_bonus/DailyCards.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "economy/wheel/PrizeWheelRules.h"
#include "lobby/login_calendar/LoginCalendar.h"
#include "platform/core/TestTimeZone.h"
#include "simulation/CommandRunner.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/Resources.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;
using namespace KnownETs;

namespace {

/// Simulates a player who visits every day, plays 20 turns and claims every reward. Sends some claims twice, and puts
/// some visits close to midnight.
class DailyVisits {
public:
    explicit DailyVisits(int seed) : random(seed) {
        AddDailyBonusCommands(commands);
        AddLoginCalendarCommands(commands);
        AddGrantCommands(commands);
        AddPrizeWheelCommands(commands);
        player.record.set_global_rng_seed(std::uint32_t(seed));
        IncTurnsCompletedForFeatures(player, 100);
        now = start;
        Run(CreateStartLoginCalendarCommand(true));
    }

    void VisitOnDay(int day) {
        constexpr std::chrono::minutes visitTimes[] = {1min, 9h, 20h, 23h + 50min};
        now = start + std::chrono::days(day + 1) + visitTimes[random.Next(4)];
        for (const int etid : {MainDailyBonusEtid, DailyBonusTurns}) Run(CreateUpdateDailyBonusStateCommand(etid));
        Claim("calendar", CreateClaimCalendarDayCommand());
        Claim("cards", CreateClaimDailyBonusCommand(MainDailyBonusEtid, random.Next(9)));
        for (int video = 0; video < 3; ++video) {
            Run(CreateIncrementDailyBonusProgressCommand(MainDailyBonusEtid, DailyCardPicks));
            Claim("cards for videos", CreateClaimDailyBonusCommand(MainDailyBonusEtid, random.Next(9)));
        }
        for (int turn = 0; turn < 20; ++turn)
            Run(CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, DailyTurnsPlayed));
        for (int step = 0; step < 3; ++step) Claim("turns", CreateClaimDailyBonusCommand(DailyBonusTurns));
    }

    std::string Summarise() const {
        std::string text;
        for (const auto& [source, earned] : earnedBySource)
            text += fmt::format("{}: {} coins, {} experience, {} power-ups, {} gems; ", source, earned.at(Coins),
                                earned.at(ResourceXp), earned.at(PowerUpHint) + earned.at(PowerUpSwap),
                                earned.at(ResourceGems));
        return text;
    }
    int EarnedAmount(const std::string& source, int etid) const { return earnedBySource.at(source).at(etid); }

private:
    void Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        EXPECT_TRUE(RunCommand(commands, player, command).successful());
    }
    void Claim(const std::string& source, const PlayerCommand& command) {
        std::map<int, int> before;
        for (const int etid : countedResources) before[etid] = GetResourceValue(player, etid, now);
        // Sends some claims twice, which must not pay twice. Claims for turns are sent only once, since a second one
        // would claim the reward of the next step.
        const bool isSentTwice = source != "turns" && !random.Next(5);
        for (int claimsLeft = isSentTwice ? 2 : 1; claimsLeft > 0; --claimsLeft) Run(command);
        for (const int etid : countedResources)
            earnedBySource[source][etid] += GetResourceValue(player, etid, now) - before[etid];
    }

    static constexpr std::array countedResources{Coins, ResourceXp, PowerUpHint, PowerUpSwap, ResourceGems};
    const platform::TestTimeZone timeZone{"UTC"};
    const Time start = platform::StartOf(std::chrono::year(2027) / 1 / 4);
    client::Random random;
    CommandTable commands;
    CommandStamps stamps;
    LivePlayer player{client::PackedTemplates()};
    Time now;
    std::map<std::string, std::map<int, int>> earnedBySource;
};

const client::Trial visits("daily_visits", 30, 365, [](int seed, int days) {
    DailyVisits year(seed);
    for (int day = 0; day < days; ++day) year.VisitOnDay(day);
    // The rewards for turns can be earned every day. The login calendar runs only once.
    EXPECT_EQ(year.EarnedAmount("turns", Coins), days);
    EXPECT_EQ(year.EarnedAmount("turns", ResourceXp), 20 * days);
    if (days >= 7) EXPECT_EQ(year.EarnedAmount("calendar", Coins), 18);
    EXPECT_LE(year.EarnedAmount("cards", Coins), days);
    return year.Summarise();
});

} // namespace
} // namespace game
