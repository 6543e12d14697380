#include "rewarded/progressive_ltv/ProgressiveLtv.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"

#include <gmock/gmock.h>

namespace game {

/// Tests the progress bars that pay players for their turns.
class ProgressiveLtvTest : public testing::Test {
protected:
    ProgressiveLtvTest() {
        templates->Add(KnownETs::FeatureRewardedApp, "e_feature_rewarded_app", R"({
            "feature": {"requirements": {}},
            "rewardedApp": {"progressiveLtvBars": [
                {"rewardUsdPennies": 100, "rewardedOfferId": 5, "turnsPerBarSegment": 3, "totalTurnsInBar": 9},
                {"rewardUsdPennies": 50, "rewardedOfferId": 6, "turnsPerBarSegment": 3, "totalTurnsInBar": -1,
                 "desiredLtvMargin": 0.5, "percentEffortInBar": 1, "minTurnsForBar": 50, "defaultTurnsForBar": 70,
                 "accumulatedRewardUsdPenniesForCalculation": -1}]}})");
        player.record.set_lifetime_ads_rev_dollars(2);
    }
    void PlayTurns(int turns) {
        for (int i = 0; i < turns; ++i) IncrementProgressiveLtv(player, now);
    }
    const auto& Queued() const { return player.record.rewarded_progressive_queued_events(); }

    const Time now = platform::UnixEpoch + std::chrono::hours(24 * 20'000);
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
};

TEST_F(ProgressiveLtvTest, FullSegmentsAndBarsAreQueued) {
    PlayTurns(2);
    EXPECT_EQ(Queued().size(), 0);
    PlayTurns(1);
    ASSERT_EQ(Queued().size(), 1);
    EXPECT_FLOAT_EQ(Queued()[0].rewarded_progressive_ltv_incremented().progress_fill_now(), 1 / 3.f);
    PlayTurns(6);
    ASSERT_EQ(Queued().size(), 4);
    EXPECT_FLOAT_EQ(Queued()[2].rewarded_progressive_ltv_incremented().progress_fill_now(), 1);
    const auto& full = Queued()[3].rewarded_progressive_ltv_completed();
    EXPECT_EQ(full.offer_completed(), 5);
    EXPECT_EQ(full.next_reward_usd_pennies(), 50);
    EXPECT_EQ(player.record.rewarded_progressive_ltv_total_rewarded_usd_pennies(), 100);
    EXPECT_EQ(player.record.rewarded_progressive_ltv_bar_index(), 1);
    EXPECT_EQ(GetProgressiveBar(player).FilledFraction, 0) << "the next bar begins empty";
}

TEST_F(ProgressiveLtvTest, BarLengthDependsOnAdRevenue) {
    const struct {
        const char* name;
        std::vector<int> milliCents, cents; // ad revenue per period, stored in two units: 1/1000 cent and cents
        int turns;
    } cases[] = {{"the length follows from the revenue per turn", {500, 500, 500, 500}, {}, 201},
                 {"the minimum length", {50'000, 50'000}, {}, 51},
                 {"the default length, without revenue data", {}, {}, 72},
                 {"only revenue in whole cents is known", {1, 1}, {1, 1, 1}, 102}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        player.record.clear_rewarded_progressive_ltv_bar_index();
        player.record.clear_rewarded_progressive_ltv_total_rewarded_usd_pennies();
        player.record.mutable_rewarded_progressive_periodic_ltv_milli_pennies()->Assign(c.milliCents.begin(),
                                                                                        c.milliCents.end());
        player.record.mutable_rewarded_progressive_periodic_ltv()->Assign(c.cents.begin(), c.cents.end());
        PlayTurns(9);
        EXPECT_EQ(player.record.rewarded_progressive_ltv_bar_total_required_turns(), c.turns);
    }
}

TEST_F(ProgressiveLtvTest, LastBarRepeats) {
    PlayTurns(9);
    for (int times = 0; times < 2; ++times) {
        FillProgressiveBarExceptLastTurn(player, now);
        const int before = Queued().size();
        PlayTurns(1);
        ASSERT_EQ(Queued().size(), before + 2);
        EXPECT_EQ(Queued()[before + 1].rewarded_progressive_ltv_completed().offer_completed(), 6);
    }
}

TEST_F(ProgressiveLtvTest, WithoutBarsNothingIsCounted) {
    templates->Add(KnownETs::FeatureRewardedApp, "e_feature_rewarded_app", R"({"feature": {"requirements": {}}})");
    LivePlayer other(templates);
    IncrementProgressiveLtv(other, now);
    FillProgressiveBarExceptLastTurn(other, now);
    EXPECT_FALSE(IsProgressiveLtv(other, now));
}

TEST_F(ProgressiveLtvTest, KeepsTwoHundredPeriodsOfAdRevenue) {
    for (int i = 1; i <= 201; ++i) {
        player.record.set_lifetime_ads_rev_dollars(i * .01);
        TrackAccumulatedLtvPeriod(player);
    }
    const auto& history = player.record.rewarded_progressive_periodic_ltv_milli_pennies();
    ASSERT_EQ(history.size(), 200);
    EXPECT_NEAR(history[0], 1000, 1);
}

} // namespace game
