#include "progression/reward_pass/RewardPass.h"

#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/ClickableButtons.h"
#include "game/GameTest.h"
#include "platform/devices/ProductStore.h"
#include "platform/input/Input.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/Goals.h"
#include "progression/reward_pass/RewardPassManager.h"
#include "progression/reward_pass/RewardPassSamples.h"
#include "simulation/CommandRunner.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"
#include "ui/widgets/CarouselScroller.h"

#include <gtest/gtest.h>

namespace game {

/// Uses a pass with three tiers, at 10, 20 and 30 keys. Each tier gives 1 coin, and 5 more coins to players who have
/// bought the pass.
class RewardPassTest : public testing::Test {
protected:
    RewardPassTest() {
        AddRewardPassCommands(commands);
        const auto makeCoinGrant = [](int coins) {
            return fmt::format(R"([{{"grantType": "ResourceGrant", "grantSubjectId": {}, "grantAmount": {}}}])",
                               KnownETs::Coins, coins);
        };
        const auto tier = [&](int keys) {
            return fmt::format(R"({{"amount": {}, "normalGrants": {}, "premiumGrants": {}}})", keys, makeCoinGrant(1),
                               makeCoinGrant(5));
        };
        templates->Add(KnownETs::RewardPassMain, "e_pass",
                       fmt::format(R"({{"rewardPass": {{"tiers": [{}, {}, {}]}}}})", tier(10), tier(20), tier(30)));
        for (const int resource : {KnownETs::Coins, KnownETs::RewardPassResource})
            templates->Add(resource, fmt::format("e_{}", resource),
                           R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 1000}})");
        Run(CreateRewardPassResetCommand(firstSeason));
    }
    ~RewardPassTest() override {
        CurrentPassEvent = [] { return std::int64_t(0); };
    }

    void Run(PlayerCommand command) {
        stamps.Stamp(command, now);
        EXPECT_TRUE(RunCommand(commands, *player, command).successful());
    }
    void Claim(std::int64_t event, int tier, bool premium = false) {
        Run(CreateRewardPassClaimRewardsCommand(event, tier, premium));
    }
    void EarnKeys(int keys) {
        GrantResource(*player, KnownETs::RewardPassResource, keys, now, GrantContextType::Admin);
    }
    void BuyPass() {
        if (CurrentPassEvent() == 0) CurrentPassEvent = [] { return std::int64_t(firstSeason); };
        GrantPass();
    }
    /// Returns the grants that a purchase of the pass would include now.
    std::vector<Grant> ResolvePassSale() const {
        GrantList product;
        *product.Add() = MakeGrant(RewardPassGrant, 0, 1);
        return ResolveGrants(*player, product, now);
    }
    void ReceiveGrants(const std::vector<Grant>& pass) {
        ProcessGrants(*player, {pass.begin(), pass.end()}, now, GrantContextType::Admin);
    }
    void GrantPass() { ReceiveGrants(ResolvePassSale()); }
    int Coins() const { return GetCoins(*player, now); }

    static constexpr std::int64_t firstSeason = 7, secondSeason = 8;
    const Time now = Time(std::chrono::days(740'000));
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
};

TEST_F(RewardPassTest, EachTierIsPaidOncePerTrack) {
    Claim(firstSeason, 2);
    EXPECT_EQ(Coins(), 0) << "no tier is reached";
    EarnKeys(25);
    Claim(firstSeason, 2);
    Claim(firstSeason, 2);
    EXPECT_EQ(Coins(), 2) << "the third tier is not reached";
    Claim(firstSeason, 1, true);
    EXPECT_EQ(Coins(), 2) << "premium rewards require the pass";
    BuyPass();
    Claim(firstSeason, 1, true);
    Claim(firstSeason, 1, true);
    EXPECT_EQ(Coins(), 12);
    EXPECT_EQ(GetCurrentTierIndex(*player, firstSeason, now), 2);
    EarnKeys(5);
    Claim(firstSeason, 2, true);
    Claim(firstSeason, 2);
    EXPECT_EQ(GetCurrentTierIndex(*player, firstSeason, now), 3) << "no tier is left";
}

TEST_F(RewardPassTest, ANewSeasonPaysTheLastOneAndRemovesItsKeys) {
    BuyPass();
    EarnKeys(30);
    Claim(firstSeason, 0);
    EXPECT_EQ(Coins(), 1);
    Claim(secondSeason, 2); // the second season has started, but the player's keys are still those of the first
    EXPECT_EQ(Coins(), 18) << "all rewards of the old season and none of the new one";
    EXPECT_EQ(GetResourceValue(*player, KnownETs::RewardPassResource, now), 0);
    EXPECT_FALSE(PassOf(player->record, secondSeason).purchased_premium());
    Run(CreateRewardPassResetCommand(secondSeason));
    Claim(secondSeason, 2);
    Claim(0, 2);
    EXPECT_EQ(Coins(), 18);
}

TEST_F(RewardPassTest, AnUnusedPassIsKeptForTheNextSeason) {
    BuyPass(); // the player buys the pass, but the season ends before it is used
    for (const bool isUnused : {true, false}) {
        const std::int64_t next = isUnused ? secondSeason : secondSeason + 1;
        CurrentPassEvent =
            isUnused ? [] { return std::int64_t(secondSeason); } : [] { return std::int64_t(secondSeason + 1); };
        Run(CreateRewardPassResetCommand(next));
        EXPECT_EQ(PassOf(player->record, next).purchased_premium(), isUnused);
        EarnKeys(10);
    }
    EXPECT_EQ(Coins(), 6) << "an unused pass carries over to one season only";
}

TEST_F(RewardPassTest, ALatePurchaseWithFewTiersIncludesTheNextSeason) {
    static Time end;
    static std::int64_t season;
    const TestHook<Time (*)()> seasonEndHook{CurrentPassEnd, [] { return end; }};
    CurrentPassEvent = [] { return season; };
    const auto beginSeason = [&] {
        ++season;
        Run(CreateRewardPassResetCommand(season));
        return PassOf(player->record, season).purchased_premium();
    };
    season = firstSeason;
    const struct {
        int daysLeft, keys;
        bool isNextIncluded;
    } cases[] = {{8, 9, false}, {7, 10, false}, {7, 9, true}};
    for (const auto& [daysLeft, keys, isNextIncluded] : cases) {
        EXPECT_FALSE(beginSeason());
        end = now + std::chrono::days(daysLeft);
        EarnKeys(keys);
        GrantPass();
        EarnKeys(10); // reaches a tier; a pass that has given no reward would carry over in any case
        EXPECT_EQ(beginSeason(), isNextIncluded) << daysLeft << " days, " << keys << " keys";
        EarnKeys(10);
    }
    EXPECT_FALSE(beginSeason());
    GrantPass();
    EXPECT_TRUE(beginSeason()) << "a pass that has paid nothing carries over";
    EarnKeys(10);
    EXPECT_FALSE(beginSeason()) << "a pass that has carried over and paid expires with its season";
}

TEST_F(RewardPassTest, APassGrantedAfterItsSeasonIsForTheNextOne) {
    CurrentPassEvent = [] { return std::int64_t(firstSeason); };
    EarnKeys(20);
    const auto shownSale = ResolvePassSale();
    CurrentPassEvent = [] { return std::int64_t(0); };
    ReceiveGrants(shownSale);
    EXPECT_EQ(Coins(), 10) << "the premium rewards of two tiers";
    Run(CreateRewardPassResetCommand(firstSeason));
    Claim(firstSeason, 2, true);
    EXPECT_FALSE(PassOf(player->record, firstSeason).purchased_premium())
        << "a late purchase does not unlock a season that is over";
    CurrentPassEvent = [] { return std::int64_t(secondSeason); };
    Run(CreateRewardPassResetCommand(secondSeason));
    EXPECT_TRUE(PassOf(player->record, secondSeason).purchased_premium());
    EarnKeys(10);
    CurrentPassEvent = [] { return std::int64_t(secondSeason + 1); };
    Run(CreateRewardPassResetCommand(secondSeason + 1));
    EXPECT_FALSE(PassOf(player->record, secondSeason + 1).purchased_premium());

    EarnKeys(10);
    const auto lateSale = ResolvePassSale();
    CurrentPassEvent = [] { return std::int64_t(secondSeason + 2); };
    ReceiveGrants(lateSale);
    EarnKeys(10);
    const int coinsBefore = Coins();
    Claim(secondSeason + 2, 0, true);
    EXPECT_EQ(Coins(), coinsBefore + 5) << "the rewards for the last season do not use up the pass";
}

TEST_F(RewardPassTest, EachSeasonOffersAMissingTile) {
    const TestHook pastTiles(PastPassTiles, [] { return std::vector{1, 2, 3}; });
    auto& owned = *player->record.mutable_cosmetic_state()->mutable_owned_tile_styles();
    owned[1] = owned[3] = true;
    for (std::int64_t season = secondSeason; season < secondSeason + 5; ++season) {
        Run(CreateRewardPassResetCommand(season));
        EXPECT_EQ(player->record.reward_pass_state().tile_etid(), 2);
    }
}

TEST_F(RewardPassTest, EachPassBoughtOnAnotherDeviceIsValidForASeason) {
    EarnKeys(10);
    CurrentPassEvent = [] { return std::int64_t(firstSeason); };
    const auto shownSale = ResolvePassSale();
    EarnKeys(10);
    // The player has bought the pass on each of three devices. The purchases now reach the same record: two here, and
    // the third one below.
    for (const int coins : {5, 10}) {
        ReceiveGrants(shownSale);
        EXPECT_EQ(Coins(), coins) << "each purchase pays the tier that it showed";
    }
    Claim(firstSeason, 1, true);
    EXPECT_EQ(Coins(), 15) << "the purchase has paid the first tier, so that only the second one pays here";
    ReceiveGrants(shownSale); // the third purchase arrives
    Claim(firstSeason, 1, true);
    EXPECT_EQ(Coins(), 20) << "nothing is paid twice";
    for (const bool isBought : {true, true, false}) {
        static std::int64_t season;
        season = player->record.reward_pass_state().event_id() + 1;
        CurrentPassEvent = [] { return season; };
        Run(CreateRewardPassResetCommand(season));
        EXPECT_EQ(PassOf(player->record, season).purchased_premium(), isBought);
        EarnKeys(10); // completes a tier, because an unused pass would be kept for the next season
    }
}

TEST_F(RewardPassTest, AWrongClockLosesNothingAndPaysNothingTwice) {
    static std::int64_t season;
    CurrentPassEvent = [] { return season; };
    const auto beginSeason = [&](std::int64_t next) {
        season = next;
        Run(CreateRewardPassResetCommand(next));
        return PassOf(player->record, next).purchased_premium();
    };
    const auto keys = [&] { return GetResourceValue(*player, KnownETs::RewardPassResource, now); };
    beginSeason(firstSeason);
    EarnKeys(25);
    GrantPass();
    Claim(firstSeason, 0, true);
    EXPECT_FALSE(beginSeason(secondSeason)) << "the pass does not carry over while the clock is ahead";
    EXPECT_EQ(Coins(), 12) << "two tiers on both tracks";
    EarnKeys(10);
    Claim(secondSeason, 0);
    EXPECT_TRUE(beginSeason(firstSeason)) << "the pass is back once the clock is right again";
    EXPECT_EQ(keys(), 25);
    Claim(firstSeason, 1);
    Claim(firstSeason, 1, true);
    EXPECT_EQ(Coins(), 13);
    EarnKeys(5);
    EXPECT_FALSE(beginSeason(secondSeason)) << "the pass does not carry over when the next season really begins";
    EXPECT_EQ(Coins(), 19);
    EXPECT_EQ(keys(), 10);
    Claim(secondSeason, 0);
    EXPECT_EQ(Coins(), 19);

    beginSeason(secondSeason + 1);
    GrantPass();
    for (const std::int64_t next : {secondSeason + 2, secondSeason + 1, secondSeason + 2, secondSeason + 3})
        EXPECT_TRUE(beginSeason(next)) << "an unused pass carries over to season " << next;
    EarnKeys(10);
    Claim(secondSeason + 3, 0, true);
    for (const std::int64_t next : {secondSeason + 4, secondSeason + 2})
        EXPECT_FALSE(beginSeason(next)) << "a used pass does not carry over";
}

} // namespace game

namespace client {

class RewardPassAtHomeTest : public RunningGameTest {
protected:
    RewardPassAtHomeTest() {
        UnlockByTurns(100);
        (*GameState::Player->record.mutable_flags())["has_seen_reward_pass_help"] = 1;
    }
    /// Opens the home screen on this day, counted from the start of the first season.
    void OpenHomeOnDay(int day) {
        if (day > today) ComeBackAfter(std::chrono::days(day - today));
        today = day;
        ScheduleSampleSeasons(day);
        WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
        RunUntilIdle();
        CloseOpenDialogs();
    }
    void OpenPage() {
        HomeEntries::Get().tabRequested("REWARDPASS", "test");
        RunUntilIdle();
    }
    static RewardPassManager& Pass() { return *ServiceLocator::RewardPass; }
    static bool IsChallengeAvailable(const char* challenge) {
        return ServiceLocator::Achievements->IsAchievementActive(
            *GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(challenge));
    }
    static void EarnKeys(int keys) {
        game::GrantResource(*GameState::Player, game::KnownETs::RewardPassResource, keys, GameTime::Now(),
                            game::GrantContextType::Admin);
        HomeEntries::Get().changed();
    }
    int today = 0;
};

TEST_F(RewardPassAtHomeTest, TheTabShowsTheNumberOfRewards) {
    OpenHomeOnDay(0);
    EXPECT_FALSE(driver.IsShown("tabContainer/NumberBadgeText"));
    EarnKeys(12);
    RunUntilIdle();
    EXPECT_EQ(Read("tabContainer/NumberBadgeText"), "1");
}

TEST_F(RewardPassAtHomeTest, AClaimedChallengeGivesKeysForTheNextTier) {
    OpenHomeOnDay(0);
    OpenPage();
    const auto challenges = Pass().GetChallenges();
    ASSERT_EQ(challenges.size(), 6u);
    EXPECT_LE(challenges[0].Until, GameTime::Now() + std::chrono::days(1)) << "the first challenge is a daily one";
    EXPECT_GT(challenges[5].Until, GameTime::Now() + std::chrono::days(1)) << "the last challenge is a weekly one";
    EXPECT_EQ(Read("RewardPassView/progressText"), "0/12");
    EXPECT_EQ(Read("RewardPassView/premiumItem[1]/Quantity"), "x2") << "the reward of the second tier";
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(challenges[0].Record->entity_template_id(), 100)));
    RunUntilIdle();
    Tap("RewardPassView/Claim");
    EXPECT_EQ(Pass().GetCurrencyAmount(), 12);
    EXPECT_EQ(Pass().GetChallenges().size(), 5u);
    const int coinsBefore = CoinsHeld();
    Tap("RewardPassView/freeGift");
    CloseOpenDialogs();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 1);
    EXPECT_EQ(Read("RewardPassView/progressText"), "0/14");
    Tap("RewardPassView/premium"); // taps a premium reward that is still locked
    PressBack();
    Tap("RewardPassView/activate");
    EXPECT_EQ(Read("RewardPassPurchaseDialog/Quantity"), "x16") << "includes the premium reward of the first tier";
    EXPECT_FALSE(driver.IsShown("RewardPassPurchaseDialog/nextSeasonText"));
    platform::Devices::Get().bridge.Script(
        "ProductStore.Buy", {.error = platform::DeviceError{platform::ProductStore::cancelled, ""}, .times = 1});
    for (int tries = 0; tries < 2; ++tries) Tap("RewardPassPurchaseDialog/buy");
    driver.Wait(platform::Seconds(6));
    EXPECT_FALSE(driver.IsShown("RewardPassCelebrationSplash")) << "the splash closes by itself";
    CloseOpenDialogs();
    EarnKeys(14);
    RunUntilIdle();
    Tap("RewardPassView/passGift");
    EXPECT_EQ(Pass().GetState().claimed_premium_tier_index(), 1);
}

TEST_F(RewardPassAtHomeTest, ChallengesAreMarkedAsNewUntilThePageIsOpenedAgain) {
    OpenHomeOnDay(0);
    OpenPage();
    EXPECT_TRUE(driver.IsShown("RewardPassView/newBanner"));
    HomeEntries::Get().changed(); // updates the page
    RunUntilIdle();
    EXPECT_TRUE(driver.IsShown("RewardPassView/newBanner"));
    HomeEntries::Get().tabRequested("HOME", "test");
    RunUntilIdle();
    OpenPage();
    EXPECT_FALSE(driver.IsShown("RewardPassView/newBanner"));
}

TEST_F(RewardPassAtHomeTest, ACompletedChallengePaysIntoItsOwnSeason) {
    OpenHomeOnDay(0);
    const auto challenges = Pass().GetChallenges();
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(challenges.at(0).Record->entity_template_id(), 100)));
    RunUntilIdle();
    const int coinsBefore = CoinsHeld();
    ScheduleSampleSeasons(30); // starts the next season
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 1) << "the reward of the first tier";
    EXPECT_EQ(Pass().GetCurrencyAmount(), 0);
    EXPECT_EQ(Pass().GetNumClaimableAchievements(), 0);
}

TEST_F(RewardPassAtHomeTest, ATurnShowsTheChallengesItAdvanced) {
    OpenHomeOnDay(0);
    const auto challenges = Pass().GetActiveAchievements();
    const auto points = [](const auto* goal) {
        return game::TrackOf(*GameState::Player, *goal, GameTime::Now()).Points;
    };
    std::map<const game::EntityTemplate*, int> pointsBefore;
    for (const auto* challenge : challenges) pointsBefore[challenge] = points(challenge);
    const auto takeTurn = [&] {
        WrapErrors(game::FeatureHooks::ScoreAchievements(game::SubmitTurn, {{game::CorrectLetters, 3},
                                                                            {game::CompletedWords, 1},
                                                                            {game::BounsTiles, 1},
                                                                            {game::TurnDuration, 10},
                                                                            {game::CompletedWorLen, 6}}));
        RunUntilIdle();
        return std::ranges::count(TurnProgressBars::Of(TurnSummary()), "Art/Icons/PassKey", &TurnProgress::Icon);
    };
    const auto shownChallenges = takeTurn();
    const auto advancedChallenges =
        std::ranges::count_if(challenges, [&](auto* challenge) { return points(challenge) > pointsBefore[challenge]; });
    EXPECT_EQ(shownChallenges, std::min<long>(advancedChallenges, 3));
    EXPECT_GT(shownChallenges, 0);
    EarnKeys(100'000);
    WrapErrors(Pass().ClaimAll());
    RunUntilIdle();
    EXPECT_EQ(takeTurn(), 0) << "a complete pass has no challenges any more";
}

TEST_F(RewardPassAtHomeTest, ChallengesFromAWrongClockAreReplaced) {
    OpenHomeOnDay(0);
    ASSERT_EQ(Pass().GetChallenges().size(), 6u);
    for (auto& [etid, group] : *GameState::Player->record.mutable_achievement_group_states())
        *group.mutable_refresh_timestamp() = game::ToTimestamp(GameTime::Now() + std::chrono::days(12));
    OpenHomeOnDay(1);
    for (const auto& [etid, group] : GameState::Player->record.achievement_group_states())
        EXPECT_LE(game::ToTime(group.refresh_timestamp()), GameTime::Now() + std::chrono::days(7)) << etid;
}

TEST_F(RewardPassAtHomeTest, ChallengesThatCountDaysFitIntoTheirWeek) {
    for (const auto& [day, isAvailable] : {std::pair(0, true), {5, false}, {7, true}}) {
        SCOPED_TRACE(day);
        OpenHomeOnDay(day);
        EXPECT_EQ(IsChallengeAvailable("e_achievement_rp_w07"), isAvailable) << "come by on five days";
    }
}

TEST_F(RewardPassAtHomeTest, SkippingAChallengeCostsCoins) {
    OpenHomeOnDay(0);
    OpenPage();
    GiveCoins(100 - CoinsHeld());
    const auto* skipped = Pass().GetChallenges()[0].Record;
    EXPECT_EQ(Read("RewardPassView/skipCostText"), "5");
    for (int taps = 0; taps < 3; ++taps, driver.Wait(platform::Seconds(.1))) driver.Tap("RewardPassView/skipButton");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 95) << "further taps do not skip the new challenge";
    const auto challenges = Pass().GetChallenges();
    EXPECT_EQ(challenges.size(), 6u);
    for (const auto& challenge : challenges)
        EXPECT_TRUE(ServiceLocator::Achievements->IsAchievementActive(*challenge.Record));
    EXPECT_EQ(std::ranges::count(challenges, skipped, &PassChallenge::Record), 0);
}

TEST_F(RewardPassAtHomeTest, SkippingAStartedChallengeNeedsConfirmation) {
    OpenHomeOnDay(0);
    GiveCoins(1000);
    const auto isReachedAtOnce = [](const game::EntityTemplate& challenge) {
        return game::TrackOf(*GameState::Player, challenge, GameTime::Now()).CurrentTierPoints() < 2;
    };
    for (int draws = 0; draws < 50 && isReachedAtOnce(*Pass().GetChallenges()[0].Record); ++draws) {
        WrapErrors(Pass().SkipChallenge(Pass().GetChallenges()[0].Record->entity_template_id()));
        RunUntilIdle();
    }
    GiveCoins(100 - CoinsHeld());
    const auto* startedChallenge = Pass().GetChallenges()[0].Record;
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(startedChallenge->entity_template_id(), 1)));
    OpenPage();
    Tap("RewardPassView/skipButton");
    EXPECT_EQ(Read("ConfirmSpendDialog/CurrencyLabel"), "5");
    PressBack();
    EXPECT_EQ(CoinsHeld(), 100);
    EXPECT_EQ(std::ranges::count(Pass().GetChallenges(), startedChallenge, &PassChallenge::Record), 1);
    Tap("RewardPassView/skipButton");
    Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(CoinsHeld(), 95);
    EXPECT_EQ(std::ranges::count(Pass().GetChallenges(), startedChallenge, &PassChallenge::Record), 0);
}

TEST_F(RewardPassAtHomeTest, ATapWhileTheCardsScrollSkipsTheShownChallenge) {
    OpenHomeOnDay(0);
    OpenPage();
    GiveCoins(100 - CoinsHeld());
    const auto* scroller = driver.Find("RewardPassView/carouselScroller")->Get<CarouselScroller>();
    const int shownIndex = scroller->MiddleIndex();
    const auto* shownChallenge = Pass().GetChallenges()[size_t(shownIndex)].Record;
    const auto buttons = FindClickableButtons();
    const auto skipButton =
        std::ranges::find(buttons, "skipButton", [](const auto& found) { return found.button->node->Name(); });
    ASSERT_NE(skipButton, buttons.end());
    for (int i = 0; i < 200 && scroller->MiddleIndex() == shownIndex; ++i) driver.Wait(platform::Seconds(.05));
    ASSERT_NE(scroller->MiddleIndex(), shownIndex);
    platform::Input::Get().Press(0, skipButton->middle);
    driver.Wait(platform::Seconds(.1));
    platform::Input::Get().Release(0);
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 95);
    EXPECT_EQ(std::ranges::count(Pass().GetChallenges(), shownChallenge, &PassChallenge::Record), 0);
}

TEST_F(RewardPassAtHomeTest, ATileBoughtElsewhereIsReplacedInItsTier) {
    OpenHomeOnDay(0);
    OpenPage();
    auto& record = GameState::Player->record;
    auto& pass = *record.mutable_reward_pass_state();
    ASSERT_GT(pass.tile_etid(), 0);
    (*record.mutable_cosmetic_state()->mutable_owned_tile_styles())[pass.tile_etid()] = true;
    pass.set_purchased_premium(true);
    EarnKeys(2000);
    const int tiers = game::PassContent(*GameState::Player).tiers_size();
    const auto claimCommand = Enqueue(game::CreateRewardPassClaimRewardsCommand(pass.event_id(), tiers - 1, true));
    RunUntilIdle();
    EXPECT_EQ(claimCommand.Result().generic_grants_command_result().grants_size(), tiers);
    for (const bool isLastClaimed : {false, true}) {
        pass.set_claimed_normal_tier_index(tiers - 1 - !isLastClaimed);
        EXPECT_EQ(Pass().GetChallenges().empty(), isLastClaimed) << "challenges remain until the last tier is claimed";
    }
}

TEST_F(RewardPassAtHomeTest, APassGrantedBeforeTheSeasonIsKnownIsForThatSeason) {
    OpenHomeOnDay(0);
    {
        const game::TestHook unknown(game::CurrentPassEvent, [] { return std::int64_t(0); });
        WrapErrors(Enqueue(
            game::CreateRewardGrantsCommand({Reward(game::RewardPassGrant, 0, 1)}, game::GrantContextType::Admin)));
    }
    EXPECT_FALSE(Pass().GetState().purchased_premium());
    ServiceLocator::RewardPass = std::make_shared<RewardPassManager>(); // simulates a start of the game
    RunUntilIdle();
    EXPECT_TRUE(Pass().GetState().purchased_premium());
}

TEST_F(RewardPassAtHomeTest, ThePassIsNotSoldAfterItsSeason) {
    OpenHomeOnDay(22);
    EXPECT_TRUE(IsChallengeAvailable("e_achievement_rp_w02"));
    EXPECT_FALSE(IsChallengeAvailable("e_achievement_rp_w07"))
        << "the season ends before this challenge can be completed";
    EXPECT_FALSE(IsChallengeAvailable("e_achievement_rp_02")) << "this challenge requires a running journey";
    OpenPage();
    Tap("RewardPassView/activate");
    ASSERT_TRUE(driver.IsShown("RewardPassPurchaseDialog/nextSeasonText")) << "the pass includes the next season";
    ScheduleSampleSeasons(29);
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("RewardPassPurchaseDialog"));
}

TEST_F(RewardPassAtHomeTest, RewardsCanBeClaimedBetweenSeasons) {
    OpenHomeOnDay(0);
    EarnKeys(30);
    GameState::Player->record.mutable_reward_pass_state()->set_purchased_premium(true);
    OpenHomeOnDay(29);
    // The season is over. The dialog with the unclaimed reward has opened automatically, and was closed. The player
    // must still be able to claim the reward in the tab.
    const int coinsBefore = CoinsHeld();
    EXPECT_FALSE(Pass().IsActive());
    Tap("RewardPassTab");
    Tap("RewardPassEventOverDialog/claim");
    PressBack(); // closes the dialog that shows the reward
    EXPECT_FALSE(driver.IsShown("RewardPassEventOverDialog"));
    CloseOpenDialogs();
    EXPECT_EQ(CoinsHeld(), coinsBefore + 18);
    EXPECT_EQ(Pass().GetState().claimed_premium_tier_index(), 1);
    Tap("RewardPassTab");
    EXPECT_TRUE(driver.IsShown("RewardPassEventOverDialog/continue"));
    PressBack();
    ScheduleSampleSeasons(30); // starts the next season while the home screen is open
    HomeEntries::Get().changed();
    Tap("RewardPassTab");
    EXPECT_TRUE(driver.IsShown("RewardPassView"));
    OpenHomeOnDay(30);
    EXPECT_TRUE(Pass().IsActive());
    EXPECT_EQ(Pass().GetCurrencyAmount(), 0);
    EXPECT_EQ(CoinsHeld(), coinsBefore + 18);
}

} // namespace client
