#include "ads/ForcedPresentations.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "simulation/CommandRunner.h"
#include "state/Flags.h"

#include <gtest/gtest.h>

namespace game {

class ForcedPresentationsTest : public testing::Test {
protected:
    ForcedPresentationsTest() {
        AddForcedPresentationCommands(commands);
        templates->Add(offer, "e_offer",
                       R"({"adTuning": {"sharedCooldowns": [{"name": "sale"}, {"name": "popups"}]}})");
        player.record.set_turns_completed(12);
    }
    void Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        EXPECT_TRUE(RunCommand(commands, player, command).successful());
    }
    void Show(int etid) { Run(CreateRecordForcedInterstitialViewedCommand(player, "place", etid)); }

    static constexpr int offer = 7;
    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(ForcedPresentationsTest, EachViewRestartsItsOwnClock) {
    player.record.mutable_forced_presentations()->operator[](offer).set_turns_since_last_forced_interstitial(9);
    Show(offer);
    const auto& shown = player.record.forced_presentations().at(offer);
    EXPECT_EQ(shown.turns_since_last_forced_interstitial(), 0);
    EXPECT_EQ(ToTime(shown.last_forced_interstitial()), now);
    EXPECT_EQ(TryGetTimerDateTime(player, "AdTunSC_sale"), now);
    EXPECT_EQ(TryGetTimerDateTime(player, "AdTunSC_popups"), now);
    EXPECT_EQ(player.record.player_history().forced_interstitials_seen(), 0);
}

TEST_F(ForcedPresentationsTest, InterstitialsAreCounted) {
    Show(KnownETs::InterstitialAdEtid);
    Show(KnownETs::HighCpmInterstitialAdEtid);
    EXPECT_EQ(player.record.player_history().forced_interstitials_seen(), 2);
    EXPECT_EQ(player.record.ads_daily_interstitial_count(), 1);
    EXPECT_EQ(player.record.ads_last_forced_step_count(), 12);
    EXPECT_EQ(ToTime(player.record.ads_last_forced_timestamp()), now);
    EXPECT_EQ(player.record.highcpm_ads_last_forced_step_count(), 12);
}

TEST_F(ForcedPresentationsTest, ARefusalLengthensTheStreakUntilOneIsAccepted) {
    for (const bool accepted : {false, false}) Run(CreateRecordForcedInterstitialResultCommand(offer, accepted));
    Show(offer);
    EXPECT_EQ(player.record.forced_presentations().at(offer).reject_streak(), 2);
    Run(CreateRecordForcedInterstitialResultCommand(offer, true));
    EXPECT_EQ(player.record.forced_presentations().at(offer).reject_streak(), 0);
}

} // namespace game
