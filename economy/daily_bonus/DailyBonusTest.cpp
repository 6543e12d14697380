#include "economy/daily_bonus/DailyBonus.h"
#include "app/util/Trial.h"
#include "content/TestTemplates.h"
#include "economy/daily_bonus/DailyBonusRandomCardsDialog.h"
#include "economy/daily_bonus/DailyBonusRvLadderDialog.h"
#include "economy/daily_bonus/DailyBonusTurnsDialog.h"
#include "economy/daily_bonus/DailyLadder.h"
#include "economy/daily_bonus/DailyTurns.h"
#include "game/GameTest.h"
#include "platform/devices/MessageHub.h"
#include "simulation/CommandRunner.h"
#include "simulation/VideoReward.h"
#include "state/ISimulationManager.h"
#include "state/LootTables.h"
#include "state/PuzzleDates.h"
#include "state/TestHook.h"
#include "ui/Loc.h"
#include "ui/places/HomeEntries.h"
#include "ui/Reminders.h"

namespace game {

using namespace std::chrono_literals;
using namespace KnownETs;

/// Tests the rules without a running game, with the bundled content.
class DailyBonusRulesTest : public testing::Test {
protected:
    DailyBonusRulesTest() { AddDailyBonusCommands(commands); }

    std::vector<Grant> Run(PlayerCommand command) {
        CommandStamps().Stamp(command, now);
        const auto result = RunCommand(commands, player, command);
        EXPECT_EQ(result.error_message(), "");
        const auto& given = result.generic_grants_command_result().grants();
        return {given.begin(), given.end()};
    }
    void StartPeriod(int etid) { Run(CreateUpdateDailyBonusStateCommand(etid)); }
    std::vector<Grant> Claim(int etid, int index = 0) { return Run(CreateClaimDailyBonusCommand(etid, index)); }
    void PlayTurns(int count) {
        for (int i = 0; i < count; ++i)
            Run(CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, DailyTurnsPlayed));
    }
    bool IsNewPeriodDue(int etid) const { return DailyBonusUpdateRequired(player, etid, now); }

    const Time noon = platform::StartOf(std::chrono::sys_days(std::chrono::year(2026) / 3 / 2)) + 12h;
    Time now = noon;
    LivePlayer player{client::PackedTemplates()};
    CommandTable commands;
};

TEST_F(DailyBonusRulesTest, NewCardsRequireANewDay) {
    const struct {
        const char* name;
        TimeSpan timeUntilSecondVisit;
        int offsetHours; // offset of the time zone at the second visit
        bool expectsNewPeriod;
    } cases[] = {{"in the evening", 12h - 1s, 0, false},
                 {"at midnight", 12h, 0, true},
                 {"after a flight west, on the same local day", 6h, -8, false},
                 {"after a flight west, on the next local day", 12h + 9h, -8, true},
                 {"after a flight east, past local midnight", 4h, 9, true},
                 {"the clock was a day ahead", -24h, 0, false},
                 {"the clock is right, on the same day", 0h, 0, false},
                 {"the clock was years ahead", -24h * 1000, 0, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        now = noon;
        player.record.clear_daily_bonus();
        player.record.set_utc_offset_seconds(0);
        StartPeriod(MainDailyBonusEtid);
        ASSERT_EQ(Claim(MainDailyBonusEtid).size(), 1u);
        now = noon + c.timeUntilSecondVisit;
        player.record.set_utc_offset_seconds(c.offsetHours * 3600);
        EXPECT_EQ(IsNewPeriodDue(MainDailyBonusEtid), c.expectsNewPeriod);
    }
}

TEST_F(DailyBonusRulesTest, OnePickIsFreeAndThreeArePaid) {
    StartPeriod(MainDailyBonusEtid);
    const auto dealt = FindDailyBonusState(player, MainDailyBonusEtid)->random_cards();
    EXPECT_EQ(dealt.missed_cards_size(), 5);
    const Grant* prizes[] = {&dealt.first_card(), &dealt.second_card(), &dealt.third_card(), &dealt.fourth_card()};
    now += 100h;
    EXPECT_FALSE(IsNewPeriodDue(MainDailyBonusEtid)) << "no new cards before the free card is claimed";
    std::set<int> kinds;
    for (int pick = 0; pick < 6; ++pick) {
        SCOPED_TRACE(pick);
        const auto given = Claim(MainDailyBonusEtid, 8 - pick);
        ASSERT_EQ(given.size(), pick < DailyCardPrizes ? 1u : 0u);
        EXPECT_TRUE(Claim(MainDailyBonusEtid).empty()) << "the same pick must not be claimed twice";
        if (given.empty()) continue;
        EXPECT_EQ(given[0].grant_subject_id(), prizes[pick]->grant_subject_id());
        EXPECT_EQ(DailyCardsOf(*FindDailyBonusState(player, MainDailyBonusEtid))[std::size_t(pick)].TappedIndex,
                  8 - pick);
        kinds.insert(given[0].grant_subject_id());
        Run(CreateIncrementDailyBonusProgressCommand(MainDailyBonusEtid, DailyCardPicks));
    }
    EXPECT_EQ(kinds.size(), 4u) << "all prizes are different";
    EXPECT_TRUE(IsNewPeriodDue(MainDailyBonusEtid));
    StartPeriod(MainDailyBonusEtid);
    EXPECT_EQ(Claim(MainDailyBonusEtid).size(), 1u);
    EXPECT_TRUE(Claim(MainDailyBonusEtid).empty()) << "a video pays only for cards of the same day";
}

TEST_F(DailyBonusRulesTest, TurnsCountPerDayAndReachedRewardsStay) {
    PlayTurns(3);
    EXPECT_EQ(CountDailyTurns(player), 0) << "turns do not count before the bonus has started";
    StartPeriod(DailyBonusTurns);
    const int needed[] = {5, 5, 5, 5, 5, 10, 10};
    for (int turn = 0; turn < 7; ++turn) {
        PlayTurns(1);
        EXPECT_EQ(GetDailyTurns(player)->NextStepTurns, needed[turn]);
    }
    now += 24h;
    PlayTurns(1);
    EXPECT_EQ(CountDailyTurns(player), 8) << "progress is kept until its rewards are claimed";
    EXPECT_EQ(Claim(DailyBonusTurns).size(), 1u);
    EXPECT_TRUE(Claim(DailyBonusTurns).empty());
    PlayTurns(1);
    EXPECT_EQ(CountDailyTurns(player), 1) << "the count starts again on the new day";
    PlayTurns(19);
    for (const std::size_t rewards : {1u, 1u, 2u, 0u}) EXPECT_EQ(Claim(DailyBonusTurns).size(), rewards);
    EXPECT_FALSE(IsNewPeriodDue(DailyBonusTurns));
}

TEST_F(DailyBonusRulesTest, LadderStepsAreClaimedInOrder) {
    const auto claimAmount = [&](int index) {
        const auto given = Claim(KnownETs::DailyBonusRvLadder, index);
        return given.empty() ? 0 : given[0].grant_amount();
    };
    StartPeriod(KnownETs::DailyBonusRvLadder);
    EXPECT_EQ(claimAmount(FreeLadderGift), 2);
    EXPECT_EQ(claimAmount(FreeLadderGift), 0) << "the free gift is not due yet";
    EXPECT_EQ(claimAmount(0), 1);
    EXPECT_EQ(claimAmount(0), 0) << "the same step must not be claimed twice";
    now += 4h;
    EXPECT_EQ(claimAmount(1), 2);
    EXPECT_EQ(claimAmount(FreeLadderGift), 2);
    now += 20h;
    StartPeriod(KnownETs::DailyBonusRvLadder);
    EXPECT_EQ(claimAmount(2), 1) << "the video was started before the ladder restarted";
    now -= 10000h;
    EXPECT_EQ(claimAmount(FreeLadderGift), 2) << "a timestamp in the future must not lock the gift";
    EXPECT_TRUE(IsNewPeriodDue(KnownETs::DailyBonusRvLadder));
}

/// Cards without a valid cooldown must stay locked. Such cards can come from a service, since the build checks only the
/// bundled content.
TEST(DailyBonusContentTest, CardsWithoutValidCooldownStayLocked) {
    const auto content = std::make_shared<client::TestTemplates>();
    content->Add(1, "e_endless", R"({"dailyBonus": {"randomCards": {"cardCount": 4},
        "lastClaimCooldown": {"variants": [{"rewardFrequencySeconds": 60}]}}})");
    content->Add(2, "e_unpaced", R"({"dailyBonus": {"randomCards": {"cardCount": 4}, "experimentalCooldown": {}}})");
    const LivePlayer player(content);
    for (const int etid : {1, 2}) EXPECT_FALSE(IsDailyBonusUnlocked(player, etid, Time()));
}

/// Counts how often the loot table of the daily cards gives each prize.
const client::Trial smallGifts("small_gifts", 20'000, 1'000'000, [](int seed, int rounds) {
    const auto content = client::PackedTemplates();
    LivePlayer player(content);
    player.record.set_global_rng_seed(std::uint32_t(seed));
    const int table = content->GetEntityTemplateByNameThisIsExpensive("e_loot_small_gift")->entity_template_id();
    std::map<int, int> timesGiven;
    for (int i = 0; i < rounds; ++i)
        ++timesGiven[ProcessLootTable(player, table, Time())->ResourceGrants.at(0).grant_subject_id()];
    std::string summary;
    const double tolerance = rounds >= 1'000'000 ? .002 : .02;
    for (const auto& [etid, expectedShare] :
         {std::pair(ResourceXp, .5), {Coins, .4}, {PowerUpHint, .04}, {ResourceGems, .04}, {PowerUpSwap, .02}}) {
        const double actualShare = double(timesGiven[etid]) / rounds;
        if (rounds >= 1000) EXPECT_NEAR(actualShare, expectedShare, tolerance) << content->GetEntityTemplateName(etid);
        summary += fmt::format("{} {:.3f} %, ", content->GetEntityTemplateName(etid), actualShare * 100);
    }
    return summary + fmt::format("of {}", rounds);
});

} // namespace game

namespace client {

using namespace game::KnownETs;
using platform::Seconds;

class DailyBonusTest : public RunningGameTest {
protected:
    static const game::DailyBonusState& Cards() {
        return *game::FindDailyBonusState(*GameState::Player, MainDailyBonusEtid);
    }
    static int CountWon() {
        return int(std::ranges::count(game::DailyCardsOf(Cards()), true, &game::DailyCard::IsWon));
    }
    void TapCard(int index) { Tap(fmt::format("cards[{}]", index)); }
    static auto CountReminders() {
        LocalNotifManager::Get().DoFullSchedule();
        return std::ranges::count_if(platform::Devices::Get().messages.Scheduled(), [](const auto& planned) {
            return planned.second.text == Loc::alize(game::Notifications, "daily_bonus_ready");
        });
    }
};

TEST_F(DailyBonusTest, CardsUnlockAfterSomeTurns) {
    const auto isButtonVisible = [] { return HomeEntries::Get().FindVisible(HomeShortcut::DailyBonus) != nullptr; };
    EXPECT_FALSE(isButtonVisible());
    EXPECT_FALSE(game::FeatureHooks::IsDailyBonusAvailable());
    UnlockByTurns(14);
    ServiceLocator::UI->CloseAllDialogs();
    driver.Wait(Seconds(1));
    ASSERT_TRUE(isButtonVisible());
    EXPECT_TRUE(game::FeatureHooks::IsDailyBonusAvailable());
    EXPECT_EQ(CountReminders(), 30) << "one notification for each day until the card is claimed";

    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    HomeEntries::Get().OpenFeature(MainDailyBonusEtid, "test");
    RunUntilIdle();
    const auto tappedPosition = driver.Find("cards[4]")->WorldPosition();
    TapCard(4);
    ASSERT_EQ(CountWon(), 1);
    EXPECT_LT(std::abs(driver.Find("SelectedState")->WorldPosition().x - tappedPosition.x), 1)
        << "the card must not move when it turns over";
    EXPECT_EQ(Cards().random_cards().first_card_player_index(), 4);
    EXPECT_FALSE(game::FeatureHooks::IsDailyBonusAvailable());
    EXPECT_EQ(CountReminders(), 1) << "only the notification for tomorrow is left";
    TapCard(5);
    EXPECT_EQ(CountWon(), 1) << "the next pick costs a video";
    Tap("close"); // the player has not picked a second card, and may do so later
    HomeEntries::Get().OpenFeature(MainDailyBonusEtid, "test");
    RunUntilIdle();

    {
        const game::TestHook cancelledVideo(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        Tap("again");
        EXPECT_TRUE(driver.IsShown("again"));
    }
    Tap("again");
    Tap("close"); // the pick that the video paid for is kept
    HomeEntries::Get().OpenFeature(MainDailyBonusEtid, "test");
    RunUntilIdle();
    TapCard(4);
    EXPECT_EQ(CountWon(), 1) << "this card is already taken";
    TapCard(0);
    EXPECT_EQ(CountWon(), 2);

    const game::TestHook noVideoReward(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
    const game::TestHook noVideoAvailable(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    GameState::Player->record.set_gratis_account(true);
    Tap("close");
    HomeEntries::Get().OpenFeature(MainDailyBonusEtid, "test");
    RunUntilIdle();
    Tap("again");
    TapCard(1);
    EXPECT_EQ(CountWon(), 3) << "a subscriber needs no video";
    Tap("again");
    TapCard(2);
    EXPECT_EQ(CountWon(), 4);
    EXPECT_FALSE(driver.IsShown("again")) << "all prizes are won";
}

TEST_F(DailyBonusTest, OpenCardsDoNotChangeAtMidnight) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    UnlockByTurns(14);
    ServiceLocator::UI->CloseAllDialogs();
    driver.Wait(Seconds(1));
    HomeEntries::Get().OpenFeature(MainDailyBonusEtid, "test");
    RunUntilIdle();
    TapCard(1);
    const std::string dealt = Cards().random_cards().SerializeAsString();
    platform::MainLoop::Get().AdvanceSuspended(UntilMidnight());
    driver.Wait(Seconds(1));
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen<DailyBonusRandomCardsDialog>());
    EXPECT_EQ(Cards().random_cards().SerializeAsString(), dealt);
    ServiceLocator::UI->CloseAllDialogs();
    driver.Wait(Seconds(1));
    EXPECT_EQ(CountWon(), 0) << "new cards are dealt on the new day";
}

TEST_F(DailyBonusTest, LadderContinuesWhenTheNextVideoIsReady) {
    static bool hasVideo;
    hasVideo = true;
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return hasVideo; });
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, [](game::RewardedVideoOffer offer) {
        hasVideo = false; // the next video takes a while to load
        return GiveVideoReward(std::move(offer));
    });
    WrapErrors(Enqueue(game::CreateUpdateDailyBonusStateCommand(KnownETs::DailyBonusRvLadder)));
    WrapErrors(DailyBonusRvLadderDialog::Display(KnownETs::DailyBonusRvLadder));
    RunUntilIdle();
    {
        const game::TestHook cancelledVideo(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        Tap("watch");
        EXPECT_EQ(game::LastClaimedLadderStep(*GameState::Player, KnownETs::DailyBonusRvLadder), -1);
    }
    for (int step = 0; step < 2; ++step) {
        Tap("watch");
        EXPECT_EQ(game::LastClaimedLadderStep(*GameState::Player, KnownETs::DailyBonusRvLadder), step);
        EXPECT_FALSE(driver.IsShown("watch"));
        hasVideo = true;
        RunUntilIdle();
        EXPECT_TRUE(driver.IsShown("watch"));
    }
}

TEST_F(DailyBonusTest, CrownsChestCardClaimsDailyTurnRewards) {
    UnlockByTurns(46);
    ServiceLocator::UI->CloseAllDialogs();
    driver.Wait(Seconds(1));
    for (int i = 0; i < 5; ++i)
        WrapErrors(Enqueue(game::CreateIncrementDailyBonusProgressCommand(DailyBonusTurns, game::DailyTurnsPlayed)));
    RunUntilIdle();
    WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("claimTurnsGift")) << "the carousel must open at the card with the reward";
    const auto experience = [] { return game::GetResourceValue(*GameState::Player, ResourceXp, GameTime::Now()); };
    const int before = experience();
    driver.Tap("claimTurnsGift");
    WrapErrors(DailyBonusTurnsDialog::CollectOrShow()); // simulates a second tap
    RunUntilIdle();
    EXPECT_EQ(experience(), before + 5);
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<DailyBonusTurnsDialog>());
    ServiceLocator::UI->CloseAllDialogs();
    WrapErrors(DailyBonusTurnsDialog::CollectOrShow());
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<DailyBonusTurnsDialog>());
    EXPECT_EQ(Read("progressBarText"), "5/10");

    // A new day begins while the dialog is open.
    ServiceLocator::UI->CloseAllDialogs();
    platform::MainLoop::Get().AdvanceSuspended(UntilMidnight() - Seconds(2));
    WrapErrors(DailyBonusTurnsDialog::CollectOrShow());
    EXPECT_EQ(Read("progressBarText"), "5/10");
    driver.Wait(Seconds(4));
    EXPECT_EQ(Read("progressBarText"), "0/5");
}

} // namespace client
