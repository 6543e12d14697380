#include "ads/network/AdFrequency.h"
#include "ads/network/TurnLimit.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/TestHook.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;

class AdFrequencyTest : public testing::Test {
protected:
    AdFrequencyTest() { game::InitializeExperiments(player, "{}"); }

    game::Player& Record() { return player.record; }
    void SetVariant(const char* experiment, int variant) {
        player.experiments->ReceiveTarnwickConfig({{experiment, std::to_string(variant)}});
    }
    static json::object Read(const char* text) { return json::parse(text).as_object(); }

    const platform::Time now = platform::FromLocalTime(platform::StartOf(std::chrono::year(2026) / 3 / 2) + 20h);
    game::LivePlayer player{std::make_shared<TestTemplates>()};
};

TEST_F(AdFrequencyTest, RemoteFrequencyRequiresACompleteConfiguration) {
    constexpr const char* complete = R"({"EngagementThresholds": [0, 6, 12], "Buckets": {"Default": {
        "LowProgression": {"Steps": 7, "Interval": 420}, "MediumProgression": {"Steps": 3, "Interval": 180},
        "HighProgression": {"Steps": 2, "Interval": 90}, "LowEngagement": {"Steps": 7, "Interval": 420},
        "MediumEngagement": {"Steps": 3, "Interval": 180}, "HighEngagement": {"Steps": 2, "Interval": 90}}}})";
    const struct {
        const char* name;
        std::function<void(json::object&)> damage;
        bool isEnabled;
    } cases[] = {{"complete", [](json::object&) {}, true},
                 {"a bucket is missing", [](json::object& all) { all.erase("LowEngagement"); }, false},
                 {"a bucket has an interval of 0",
                  [](json::object& all) { all["LowEngagement"].as_object()["Interval"] = 0; }, false},
                 {"a bucket is not an object", [](json::object& all) { all["LowEngagement"] = "often"; }, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        json::object section = Read(complete);
        c.damage(section["Buckets"].as_object()["Default"].as_object());
        AdFrequency frequency;
        frequency.Load(section);
        EXPECT_EQ(frequency.RunTimeFrequencyEnabled(), c.isEnabled);
    }
}

TEST_F(AdFrequencyTest, AdsAreDueAfterTurnsOrTimeWhicheverIsFirst) {
    const AdFrequency frequency;
    Record().set_turns_completed(60); // for this number of turns, an ad is due after 3 turns or 180 s
    const auto isDue = [&](int turnsAgo, std::chrono::seconds ago) {
        Record().set_ads_last_forced_step_count(60 - turnsAgo);
        *Record().mutable_ads_last_forced_timestamp() = game::ToTimestamp(now - ago);
        return frequency.ShouldShowRuntimeAd(player, now, false);
    };
    EXPECT_FALSE(isDue(2, 179s));
    EXPECT_TRUE(isDue(3, 0s));
    EXPECT_TRUE(isDue(0, 180s));
    *Record().mutable_ads_last_rv_timestamp() = game::ToTimestamp(now - 119s);
    SetVariant("rv_itt_cooldown", 1);
    EXPECT_FALSE(isDue(3, 180s)) << "no ad within 120 s of a rewarded video";
}

TEST_F(AdFrequencyTest, FreeTurnsHaveADailyLimit) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    TurnLimits limits;
    limits.Load(Read(R"({"RewardedVideoTurnLimitsEnabled": true, "RewardedVideoTurnLimits": [
        {"Tenure": 2, "DailyTurnsThreshold": 15, "Recharge": 5}, {"DailyTurnsThreshold": 1}, 7]})"));
    const struct {
        const char* name;
        int days, turns, variant;
        bool isNear, isRequired;
    } cases[] = {{"a new player", 1, 99, 0, false, false},
                 {"two free turns left", 2, 13, 0, false, false},
                 {"one free turn left", 2, 14, 0, true, false},
                 {"no free turn left", 2, 15, 0, true, true},
                 {"the experiment limits new players too", 1, 29, 1, true, false},
                 {"the experiment on later days", 5, 15, 1, true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Record().set_dau_count(c.days);
        Record().set_rv_daily_turns(c.turns);
        SetVariant("turns_rv", c.variant);
        const auto limit = limits.GetRewardedTurnVideoLimit(player, now);
        EXPECT_EQ(limit.NearViewRequired, c.isNear);
        EXPECT_EQ(limit.ViewRequired, c.isRequired);
        if (c.isRequired) EXPECT_EQ(limit.ResetTime, now + 4h);
    }
    Record().set_gratis_account(true);
    EXPECT_FALSE(limits.GetRewardedTurnVideoLimit(player, now).ViewRequired) << "subscribers need not watch videos";
    Record().set_gratis_account(false);
    *Record().mutable_ad_free_date() = game::ToTimestamp(now + 1s);
    EXPECT_FALSE(limits.GetRewardedTurnVideoLimit(player, now).ViewRequired)
        << "no videos are required during ad-free time";
}

} // namespace client
