#include "ui/places/ForcedPresentations.h"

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
        templates->Add(offerEtid, "e_offer",
                       R"({"adTuning": {"sharedCooldowns": [{"name": "sale"}, {"name": "popups"}]}})");
        player.record.set_turns_completed(12);
    }
    void Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        EXPECT_TRUE(RunCommand(commands, player, command).successful());
    }
    void RecordShown(int etid) { Run(CreateRecordForcedInterstitialViewedCommand(player, "place", etid)); }

    static constexpr int offerEtid = 7;
    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
    CommandTable commands;
};

TEST_F(ForcedPresentationsTest, ShowingAPromptRestartsItsCooldowns) {
    player.record.mutable_forced_presentations()->operator[](offerEtid).set_turns_since_last_forced_interstitial(9);
    RecordShown(offerEtid);
    const auto& presentation = player.record.forced_presentations().at(offerEtid);
    EXPECT_EQ(presentation.turns_since_last_forced_interstitial(), 0);
    EXPECT_EQ(ToTime(presentation.last_forced_interstitial()), now);
    EXPECT_EQ(TryGetTimerDateTime(player, "AdTunSC_sale"), now);
    EXPECT_EQ(TryGetTimerDateTime(player, "AdTunSC_popups"), now);
    EXPECT_EQ(player.record.player_history().forced_interstitials_seen(), 0);
}

TEST_F(ForcedPresentationsTest, InterstitialsAreCounted) {
    RecordShown(KnownETs::InterstitialAdEtid);
    RecordShown(KnownETs::HighCpmInterstitialAdEtid);
    EXPECT_EQ(player.record.player_history().forced_interstitials_seen(), 2);
    EXPECT_EQ(player.record.ads_daily_interstitial_count(), 1);
    EXPECT_EQ(player.record.ads_last_forced_step_count(), 12);
    EXPECT_EQ(ToTime(player.record.ads_last_forced_timestamp()), now);
    EXPECT_EQ(player.record.highcpm_ads_last_forced_step_count(), 12);
}

TEST_F(ForcedPresentationsTest, RejectionsAreCountedUntilAPromptIsAccepted) {
    for (const bool accepted : {false, false}) Run(CreateRecordForcedInterstitialResultCommand(offerEtid, accepted));
    RecordShown(offerEtid);
    EXPECT_EQ(player.record.forced_presentations().at(offerEtid).reject_streak(), 2);
    Run(CreateRecordForcedInterstitialResultCommand(offerEtid, true));
    EXPECT_EQ(player.record.forced_presentations().at(offerEtid).reject_streak(), 0);
}

} // namespace game
