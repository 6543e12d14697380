#include "app/util/Lists.h"
#include "app/util/Trial.h"
#include "game/GameTest.h"
#include "state/FeatureHooks.h"

namespace client {
namespace {

/// Simulates a player who plays for an hour each evening. Every minute, the player finishes something after which an ad
/// may be shown.
class Regular : public GameTest {
public:
    std::string Play(int seed, int minutes) {
        constexpr int evening = 60;
        constexpr const char* ends[] = {"back_to_lobby", "view_next_match",         "fast_match", "level_over",
                                        "themed_daily",  "duel_journey_match",      "sky_quest",  "wordly",
                                        "survivor_end",  "duel_journey_first_match"};
        Random dice(seed);
        Start();
        for (int minute = 0; minute < minutes; ++minute) {
            if (minute > 0 && minute % evening == 0) ComeBackAfter(std::chrono::hours(23));
            KnowTheGame();
            for (int i = 0; i < 6; ++i) engine->Step(platform::Seconds(10));
            GameState::HasSubmittedTurnSinceLastAd = true;
            WrapErrors(game::FeatureHooks::ShowInterstitial(ends[dice.Next(int(std::size(ends)))]));
            RunUntilIdle();
            TurnDownAll();
            Look();
        }
        platform::Seconds shortest(std::chrono::hours(23));
        for (std::size_t i = 1; i < shown.size(); ++i) shortest = std::min(shortest, shown[i] - shown[i - 1]);
        EXPECT_GE(shortest, std::chrono::minutes(15));
        return fmt::format("{} ads in {} minutes, at least {:.0f} minutes apart", shown.size(), minutes,
                           shortest.count() / 60);
    }

private:
    void TestBody() override {}
    /// Makes the player experienced enough to see ads.
    static void KnowTheGame() {
        constexpr int turns = 30, matches = 5;
        game::Player& record = GameState::Player->record;
        record.set_turns_completed(std::max(record.turns_completed(), turns));
        game::SetCounter(*GameState::Player, "MatchesStarted", matches);
    }
    void Look() {
        for (const auto& call : platform::Devices::Get().bridge.Calls())
            if (call.operation == "AdNetwork.Show" && call.arguments.at("format") == "Interstitial" &&
                (shown.empty() || call.time > shown.back()))
                shown.push_back(call.time);
    }

    std::vector<platform::Seconds> shown;
};

const Trial adsOfAWeek("ads_of_a_week", 40, 7 * 60,
                       [](int seed, int minutes) { return Regular().Play(seed, minutes); });

} // namespace
} // namespace client
