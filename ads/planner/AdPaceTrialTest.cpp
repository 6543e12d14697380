#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "state/FeatureHooks.h"

namespace client {
namespace {

/// Simulates a player who plays for an hour each evening. Every minute, the player finishes something after which an ad
/// may be shown.
class WeekOfAdsSimulation : public GameTest {
public:
    std::string SimulateEvenings(int seed, int minutes) {
        constexpr int minutesPerEvening = 60;
        constexpr const char* contexts[] = {"back_to_lobby", "view_next_match",         "fast_match", "level_over",
                                            "themed_daily",  "duel_journey_match",      "sky_quest",  "wordly",
                                            "survivor_end",  "duel_journey_first_match"};
        Random random(seed);
        Start();
        for (int minute = 0; minute < minutes; ++minute) {
            if (minute > 0 && minute % minutesPerEvening == 0) ComeBackAfter(std::chrono::hours(23));
            UnlockAds();
            for (int i = 0; i < 6; ++i) engine->Step(platform::Seconds(10));
            GameState::HasSubmittedTurnSinceLastAd = true;
            WrapErrors(game::FeatureHooks::ShowInterstitial(contexts[random.Next(int(std::size(contexts)))]));
            RunUntilIdle();
            CloseOpenDialogs();
            RecordShownAds();
        }
        platform::Seconds shortestInterval(std::chrono::hours(23));
        for (std::size_t i = 1; i < shownTimes.size(); ++i)
            shortestInterval = std::min(shortestInterval, shownTimes[i] - shownTimes[i - 1]);
        EXPECT_GE(shortestInterval, std::chrono::minutes(15));
        return fmt::format("{} ads in {} minutes, at least {:.0f} minutes apart", shownTimes.size(), minutes,
                           shortestInterval.count() / 60);
    }

private:
    void TestBody() override {}
    /// Makes the player experienced enough to see ads.
    static void UnlockAds() {
        constexpr int turns = 30, matches = 5;
        game::Player& record = GameState::Player->record;
        record.set_turns_completed(std::max(record.turns_completed(), turns));
        game::SetCounter(*GameState::Player, "MatchesStarted", matches);
    }
    void RecordShownAds() {
        for (const auto& call : platform::Devices::Get().bridge.Calls())
            if (call.operation == "AdNetwork.Show" && call.arguments.at("format") == "Interstitial" &&
                (shownTimes.empty() || call.time > shownTimes.back()))
                shownTimes.push_back(call.time);
    }

    std::vector<platform::Seconds> shownTimes;
};

const Trial adsOfAWeek("ads_of_a_week", 40, 7 * 60,
                       [](int seed, int minutes) { return WeekOfAdsSimulation().SimulateEvenings(seed, minutes); });

} // namespace
} // namespace client
