#include "ui/places/AdPacing.h"

#include "ads/offers/AdOffers.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "platform/core/Dates.h"
#include "simulation/CommandRunner.h"
#include "state/Flags.h"

#include <gtest/gtest.h>

namespace game {

using namespace std::chrono_literals;

class AdPacingTest : public testing::Test {
protected:
    ForcedPresentationState& GetPresentation(int etid) { return (*player.record.mutable_forced_presentations())[etid]; }
    bool IsDue(int etid, platform::Seconds sinceAppStart = 1h) const {
        return bool(ShouldShow(player, etid, now, sinceAppStart));
    }

    const Time now = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2));
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    LivePlayer player{templates};
};

TEST_F(AdPacingTest, EachRefusalLengthensTheInterval) {
    constexpr int offerEtid = 7;
    templates->Add(offerEtid, "e_offer", R"({"adTuning": {
        "isForced": true, "secondsBetweenForce": 300, "incSecondsBetweenForce": true, "minRejectStreakForInc": 2,
        "minTurnsBetweenForce": 9,
        "tuningOptions": [{"secondsBetweenForce": 60, "requirements": [
            {"requirementType": "CounterRequirement", "checkSubject": "fans", "checkAmount": 1}]}]}})");
    EXPECT_TRUE(IsDue(offerEtid)) << "an offer that was never shown is due";
    const struct {
        const char* name;
        int refusals, turns, fan;
        std::chrono::seconds wait;
    } cases[] = {{"the default interval", 1, 0, 0, 300s},
                 {"the second refusal doubles the interval", 2, 0, 0, 600s},
                 {"the third refusal doubles it again", 3, 0, 0, 1200s},
                 {"the interval is at most a day", 30, 0, 0, 24h},
                 {"after enough turns, there is no interval", 30, 9, 0, 0s},
                 {"an interval for a group of players", 30, 0, 1, 60s}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        SetCounter(player, "fans", c.fan);
        GetPresentation(offerEtid).set_reject_streak(c.refusals);
        GetPresentation(offerEtid).set_turns_since_last_forced_interstitial(c.turns);
        *GetPresentation(offerEtid).mutable_last_forced_interstitial() = ToTimestamp(now - c.wait);
        EXPECT_TRUE(IsDue(offerEtid));
        *GetPresentation(offerEtid).mutable_last_forced_interstitial() = ToTimestamp(now - c.wait + 1s);
        EXPECT_EQ(IsDue(offerEtid), c.turns > 0);
    }
    *GetPresentation(offerEtid).mutable_last_forced_interstitial() = ToTimestamp(now + 9999h);
    EXPECT_TRUE(IsDue(offerEtid)) << "a timestamp in the future must not block the offer";
}

TEST_F(AdPacingTest, TuningDependsOnThePromptAndThePlayer) {
    enum { unknown, unpaced, inner, usual, late, shared };
    templates->Add(unpaced, "e_unpaced");
    templates->Add(inner, "e_inner", R"({"adTuning": {"isInternal": true}})");
    templates->Add(usual, "e_usual", R"({"adTuning": {"experimentalTuning": [{"minSecondsSinceAppStart": 999999,
        "requirements": [{"requirementType": "CounterRequirement", "checkSubject": "new", "checkAmount": 1}]}]}})");
    templates->Add(late, "e_late", R"({"adTuning": {"minSecondsSinceAppStart": 300}})");
    templates->Add(shared, "e_shared", R"({"adTuning": {"sharedCooldowns": [{"name": "sale", "seconds": 60}]}})");
    SetTimer(player, "AdTunSC_sale", std::int64_t(platform::ToUnixTime(now)) - 59);
    const auto getDuePrompts = [&] {
        std::set<int> duePrompts;
        for (const int etid : {unknown, unpaced, inner, usual, late, shared})
            if (IsDue(etid, 299s)) duePrompts.insert(etid);
        return duePrompts;
    };
    EXPECT_EQ(getDuePrompts(), (std::set<int>{unpaced, inner, usual}));
    SetTimer(player, "AdTunSC_sale", std::int64_t(platform::ToUnixTime(now)) - 60);
    EXPECT_EQ(getDuePrompts(), (std::set<int>{unpaced, inner, usual, shared}));
    SetCounter(player, "new", 1);
    EXPECT_EQ(getDuePrompts(), (std::set<int>{unpaced, inner, shared}));
    SetCounter(player, "admin_ads_disabled", 1);
    EXPECT_EQ(getDuePrompts(), (std::set<int>{unpaced, inner}));
}

TEST_F(AdPacingTest, TheGiftForAVideoHasACooldown) {
    templates->Add(KnownETs::FeatureTeams, "e_gift", R"({
        "adTuning": {"isForced": true, "secondsBetweenForce": 300},
        "w2ePrompt": {"grant": {"grantType": "ExtendAdFreeGrant", "grantAmount": 5}}})");
    CommandTable commands;
    AddAdOfferCommands(commands);
    const auto answerPrompt = [&](bool isAccepted, Time when) {
        auto command = CreateClaimW2EPromptReward(isAccepted);
        CommandStamps().Stamp(command, when);
        player.commandTime = when;
        return RunCommand(commands, player, command).successful();
    };
    EXPECT_TRUE(answerPrompt(false, now));
    EXPECT_FALSE(answerPrompt(true, now + 299s)) << "the interval also applies after a refusal";
    EXPECT_FALSE(player.record.has_ad_free_date());
    EXPECT_TRUE(answerPrompt(true, now + 300s));
    EXPECT_EQ(ToTime(player.record.ad_free_date()), now + 600s);
}

} // namespace game
