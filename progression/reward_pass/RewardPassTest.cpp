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
        const auto pays = [](int coins) {
            return fmt::format(R"([{{"grantType": "ResourceGrant", "grantSubjectId": {}, "grantAmount": {}}}])",
                               KnownETs::Coins, coins);
        };
        const auto tier = [&](int keys) {
            return fmt::format(R"({{"amount": {}, "normalGrants": {}, "premiumGrants": {}}})", keys, pays(1), pays(5));
        };
        templates->Add(KnownETs::RewardPassMain, "e_pass",
                       fmt::format(R"({{"rewardPass": {{"tiers": [{}, {}, {}]}}}})", tier(10), tier(20), tier(30)));
        for (const int resource : {KnownETs::Coins, KnownETs::RewardPassResource})
            templates->Add(resource, fmt::format("e_{}", resource),
                           R"({"resource": {"storage": "WalletStorageLocation", "maxValue": 1000}})");
        Run(CreateRewardPassResetCommand(first));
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
    void Earn(int keys) { GrantResource(*player, KnownETs::RewardPassResource, keys, now, GrantContextType::Admin); }
    void BuyPass() {
        if (CurrentPassEvent() == 0) CurrentPassEvent = [] { return std::int64_t(first); };
        GetPass();
    }
    /// Returns the grants that a purchase of the pass would include now.
    std::vector<Grant> ShowPass() const {
        GrantList product;
        *product.Add() = MakeGrant(RewardPassGrant, 0, 1);
        return ResolveGrants(*player, product, now);
    }
    void Receive(const std::vector<Grant>& pass) {
        ProcessGrants(*player, {pass.begin(), pass.end()}, now, GrantContextType::Admin);
    }
    void GetPass() { Receive(ShowPass()); }
    int Coins() const { return GetCoins(*player, now); }

    static constexpr std::int64_t first = 7, second = 8;
    const Time now = Time(std::chrono::days(740'000));
    CommandTable commands;
    CommandStamps stamps;
    const std::shared_ptr<client::TestTemplates> templates = std::make_shared<client::TestTemplates>();
    const std::shared_ptr<LivePlayer> player = std::make_shared<LivePlayer>(templates);
};

TEST_F(RewardPassTest, EachTierIsPaidOnceOnEachTrack) {
    Claim(first, 2);
    EXPECT_EQ(Coins(), 0) << "no tier is reached";
    Earn(25);
    Claim(first, 2);
    Claim(first, 2);
    EXPECT_EQ(Coins(), 2) << "the third tier is not reached";
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 2) << "premium rewards require the pass";
    BuyPass();
    Claim(first, 1, true);
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 12);
    EXPECT_EQ(GetCurrentTierIndex(*player, first, now), 2);
    Earn(5);
    Claim(first, 2, true);
    Claim(first, 2);
    EXPECT_EQ(GetCurrentTierIndex(*player, first, now), 3) << "no tier is left";
}

TEST_F(RewardPassTest, ANewSeasonPaysTheLastAndBeginsWithoutKeys) {
    BuyPass();
    Earn(30);
    Claim(first, 0);
    EXPECT_EQ(Coins(), 1);
    Claim(second, 2); // the second season has started, but the player claims on the page of the first
    EXPECT_EQ(Coins(), 18) << "all rewards of the old season and none of the new one";
    EXPECT_EQ(GetResourceValue(*player, KnownETs::RewardPassResource, now), 0);
    EXPECT_FALSE(PassOf(player->record, second).purchased_premium());
    Run(CreateRewardPassResetCommand(second));
    Claim(second, 2);
    Claim(0, 2);
    EXPECT_EQ(Coins(), 18);
}

TEST_F(RewardPassTest, APassThatHasPaidNothingIsGoodForTheNextSeason) {
    BuyPass(); // the player buys the pass shortly before the season ends
    for (const bool isUnused : {true, false}) {
        const std::int64_t next = isUnused ? second : second + 1;
        CurrentPassEvent = isUnused ? [] { return std::int64_t(second); } : [] { return std::int64_t(second + 1); };
        Run(CreateRewardPassResetCommand(next));
        EXPECT_EQ(PassOf(player->record, next).purchased_premium(), isUnused);
        Earn(10);
    }
    EXPECT_EQ(Coins(), 6) << "an unused pass carries over to one season only";
}

TEST_F(RewardPassTest, WhoBuysInTheLastWeekWithFewTiersHasTheNextSeasonToo) {
    static Time end;
    static std::int64_t season;
    const TestHook<Time (*)()> seasonEnds{CurrentPassEnd, [] { return end; }};
    CurrentPassEvent = [] { return season; };
    const auto begin = [&] {
        ++season;
        Run(CreateRewardPassResetCommand(season));
        return PassOf(player->record, season).purchased_premium();
    };
    season = first;
    const struct {
        int daysLeft, keys;
        bool isNextIncluded;
    } cases[] = {{8, 9, false}, {7, 10, false}, {7, 9, true}};
    for (const auto& [daysLeft, keys, isNextIncluded] : cases) {
        EXPECT_FALSE(begin());
        end = now + std::chrono::days(daysLeft);
        Earn(keys);
        GetPass();
        Earn(10); // lets the pass give a reward, so that it counts as used
        EXPECT_EQ(begin(), isNextIncluded) << daysLeft << " days, " << keys << " keys";
        Earn(10);
    }
    EXPECT_FALSE(begin());
    GetPass();
    EXPECT_TRUE(begin()) << "a pass that has paid nothing carries over";
    Earn(10);
    EXPECT_FALSE(begin()) << "a pass that has carried over and paid expires with its season";
}

TEST_F(RewardPassTest, APassThatComesAfterItsSeasonPaysWhatItShowedAndIsForTheNext) {
    CurrentPassEvent = [] { return std::int64_t(first); };
    Earn(20);
    const auto shown = ShowPass();
    CurrentPassEvent = [] { return std::int64_t(0); };
    Receive(shown);
    EXPECT_EQ(Coins(), 10) << "the premium rewards of two tiers";
    Run(CreateRewardPassResetCommand(first));
    Claim(first, 2, true);
    EXPECT_FALSE(PassOf(player->record, first).purchased_premium())
        << "a late purchase does not unlock a season that is over";
    CurrentPassEvent = [] { return std::int64_t(second); };
    Run(CreateRewardPassResetCommand(second));
    EXPECT_TRUE(PassOf(player->record, second).purchased_premium());
    Earn(10);
    CurrentPassEvent = [] { return std::int64_t(second + 1); };
    Run(CreateRewardPassResetCommand(second + 1));
    EXPECT_FALSE(PassOf(player->record, second + 1).purchased_premium());

    Earn(10);
    const auto late = ShowPass();
    CurrentPassEvent = [] { return std::int64_t(second + 2); };
    Receive(late);
    Earn(10);
    const int before = Coins();
    Claim(second + 2, 0, true);
    EXPECT_EQ(Coins(), before + 5) << "the rewards for the last season do not use up the pass";
}

TEST_F(RewardPassTest, EachSeasonOffersATileThatHeLacks) {
    const TestHook past(PastPassTiles, [] { return std::vector{1, 2, 3}; });
    auto& owned = *player->record.mutable_cosmetic_state()->mutable_owned_tile_styles();
    owned[1] = owned[3] = true;
    for (std::int64_t season = second; season < second + 5; ++season) {
        Run(CreateRewardPassResetCommand(season));
        EXPECT_EQ(player->record.reward_pass_state().tile_etid(), 2);
    }
}

TEST_F(RewardPassTest, EachPassThatComesFromAnotherGameIsGoodForASeason) {
    Earn(10);
    CurrentPassEvent = [] { return std::int64_t(first); };
    const auto shown = ShowPass();
    Earn(10);
    // The player has bought the pass on three devices. Two of the purchases arrive now.
    for (const int coins : {5, 10}) {
        Receive(shown);
        EXPECT_EQ(Coins(), coins) << "each purchase pays the tier that it showed";
    }
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 15) << "the purchase has paid the first tier, so that only the second one pays here";
    Receive(shown); // the purchase made in the third game arrives
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 20) << "nothing is paid twice";
    for (const bool isBought : {true, true, false}) {
        static std::int64_t season;
        season = player->record.reward_pass_state().event_id() + 1;
        CurrentPassEvent = [] { return season; };
        Run(CreateRewardPassResetCommand(season));
        EXPECT_EQ(PassOf(player->record, season).purchased_premium(), isBought);
        Earn(10); // lets the pass give a reward, so that it counts as used
    }
}

TEST_F(RewardPassTest, AnEveningWithAWrongClockTakesNothingAndPaysNothingTwice) {
    static std::int64_t season;
    CurrentPassEvent = [] { return season; };
    const auto begin = [&](std::int64_t next) {
        season = next;
        Run(CreateRewardPassResetCommand(next));
        return PassOf(player->record, next).purchased_premium();
    };
    const auto keys = [&] { return GetResourceValue(*player, KnownETs::RewardPassResource, now); };
    begin(first);
    Earn(25);
    GetPass();
    Claim(first, 0, true);
    EXPECT_FALSE(begin(second)) << "the pass does not carry over while the clock is ahead";
    EXPECT_EQ(Coins(), 12) << "two tiers on both tracks";
    Earn(10);
    Claim(second, 0);
    EXPECT_TRUE(begin(first)) << "the pass is back once the clock is right again";
    EXPECT_EQ(keys(), 25);
    Claim(first, 1);
    Claim(first, 1, true);
    EXPECT_EQ(Coins(), 13);
    Earn(5);
    EXPECT_FALSE(begin(second)) << "the pass does not carry over when the next season really begins";
    EXPECT_EQ(Coins(), 19);
    EXPECT_EQ(keys(), 10);
    Claim(second, 0);
    EXPECT_EQ(Coins(), 19);

    begin(second + 1);
    GetPass();
    for (const std::int64_t next : {second + 2, second + 1, second + 2, second + 3})
        EXPECT_TRUE(begin(next)) << "an unused pass carries over to season " << next;
    Earn(10);
    Claim(second + 3, 0, true);
    for (const std::int64_t next : {second + 4, second + 2})
        EXPECT_FALSE(begin(next)) << "a used pass does not carry over";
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
    void ComeHome(int day) {
        if (day > today) ComeBackAfter(std::chrono::days(day - today));
        today = day;
        RunSampleSeasons(day);
        WrapErrors(ServiceLocator::UI->LoadScene(UIManager::HomeScene));
        RunUntilIdle();
        TurnDownAll();
    }
    void OpenPage() {
        HomeEntries::Get().tabRequested("REWARDPASS", "test");
        RunUntilIdle();
    }
    static RewardPassManager& Pass() { return *ServiceLocator::RewardPass; }
    static bool CanComeUp(const char* challenge) {
        return ServiceLocator::Achievements->IsAchievementActive(
            *GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(challenge));
    }
    static void Earn(int keys) {
        game::GrantResource(*GameState::Player, game::KnownETs::RewardPassResource, keys, GameTime::Now(),
                            game::GrantContextType::Admin);
        HomeEntries::Get().changed();
    }
    int today = 0;
};

TEST_F(RewardPassAtHomeTest, TheTabTellsWhatWaits) {
    ComeHome(0);
    EXPECT_FALSE(driver.IsShown("tabContainer/NumberBadgeText"));
    Earn(12);
    RunUntilIdle();
    EXPECT_EQ(Read("tabContainer/NumberBadgeText"), "1");
}

TEST_F(RewardPassAtHomeTest, AChallengeBringsItsKeysToTheNextTier) {
    ComeHome(0);
    OpenPage();
    const auto up = Pass().GetChallenges();
    ASSERT_EQ(up.size(), 6u);
    EXPECT_LE(up[0].Until, GameTime::Now() + std::chrono::days(1)) << "the first challenge is a daily one";
    EXPECT_GT(up[5].Until, GameTime::Now() + std::chrono::days(1)) << "the last challenge is a weekly one";
    EXPECT_EQ(Read("RewardPassView/progressText"), "0/12");
    EXPECT_EQ(Read("RewardPassView/premiumItem[1]/Quantity"), "x2") << "the reward of the second tier";
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(up[0].Record->entity_template_id(), 100)));
    RunUntilIdle();
    Tap("RewardPassView/Claim");
    EXPECT_EQ(Pass().GetCurrencyAmount(), 12);
    EXPECT_EQ(Pass().GetChallenges().size(), 5u);
    const int before = CoinsHeld();
    Tap("RewardPassView/freeGift");
    TurnDownAll();
    EXPECT_EQ(CoinsHeld(), before + 1);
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
    TurnDownAll();
    Earn(14);
    RunUntilIdle();
    Tap("RewardPassView/passGift");
    EXPECT_EQ(Pass().GetState().claimed_premium_tier_index(), 1);
}

TEST_F(RewardPassAtHomeTest, AChallengeThatWasReachedPaysIntoItsOwnSeason) {
    ComeHome(0);
    const auto up = Pass().GetChallenges();
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(up.at(0).Record->entity_template_id(), 100)));
    RunUntilIdle();
    const int before = CoinsHeld();
    RunSampleSeasons(30); // starts the next season
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), before + 1) << "the reward of the first tier";
    EXPECT_EQ(Pass().GetCurrencyAmount(), 0);
    EXPECT_EQ(Pass().GetNumClaimableAchievements(), 0);
}

TEST_F(RewardPassAtHomeTest, ATurnTellsWhichChallengesItHasMoved) {
    ComeHome(0);
    const auto up = Pass().GetActiveAchievements();
    const auto points = [](const auto* goal) {
        return game::TrackOf(*GameState::Player, *goal, GameTime::Now()).Points;
    };
    std::map<const game::EntityTemplate*, int> before;
    for (const auto* challenge : up) before[challenge] = points(challenge);
    WrapErrors(game::FeatureHooks::ScoreAchievements(game::SubmitTurn, {{game::CorrectLetters, 3},
                                                                        {game::CompletedWords, 1},
                                                                        {game::BounsTiles, 1},
                                                                        {game::TurnDuration, 10},
                                                                        {game::CompletedWorLen, 6}}));
    RunUntilIdle();
    const auto moved =
        std::ranges::count_if(up, [&](auto* challenge) { return points(challenge) > before[challenge]; });
    const auto bars = TurnProgressBars::Of(TurnSummary());
    EXPECT_EQ(std::ranges::count(bars, "Art/Icons/PassKey", &TurnProgress::Icon), std::min<long>(moved, 3));
}

TEST_F(RewardPassAtHomeTest, ChallengesOfAnEveningWithTheClockAheadGiveWayToTodays) {
    ComeHome(0);
    ASSERT_EQ(Pass().GetChallenges().size(), 6u);
    for (auto& [etid, group] : *GameState::Player->record.mutable_achievement_group_states())
        *group.mutable_refresh_timestamp() = game::ToTimestamp(GameTime::Now() + std::chrono::days(12));
    ComeHome(1);
    for (const auto& [etid, group] : GameState::Player->record.achievement_group_states())
        EXPECT_LE(game::ToTime(group.refresh_timestamp()), GameTime::Now() + std::chrono::days(7)) << etid;
}

TEST_F(RewardPassAtHomeTest, AnotherChallengeCostsCoins) {
    ComeHome(0);
    OpenPage();
    GiveCoins(100 - CoinsHeld());
    const auto* skipped = Pass().GetChallenges()[0].Record;
    EXPECT_EQ(Read("RewardPassView/skipCostText"), "5");
    for (int taps = 0; taps < 3; ++taps, driver.Wait(platform::Seconds(.1))) driver.Tap("RewardPassView/skipButton");
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 95) << "further taps do not skip the new challenge";
    const auto up = Pass().GetChallenges();
    EXPECT_EQ(up.size(), 6u);
    for (const auto& challenge : up) EXPECT_TRUE(ServiceLocator::Achievements->IsAchievementActive(*challenge.Record));
    EXPECT_EQ(std::ranges::count(up, skipped, &PassChallenge::Record), 0);
}

TEST_F(RewardPassAtHomeTest, NothingThatHeHasReachedIsSwappedUnasked) {
    ComeHome(0);
    GiveCoins(1000);
    const auto isReachedAtOnce = [](const game::EntityTemplate& challenge) {
        return game::TrackOf(*GameState::Player, challenge, GameTime::Now()).CurrentTierPoints() < 2;
    };
    for (int draws = 0; draws < 50 && isReachedAtOnce(*Pass().GetChallenges()[0].Record); ++draws) {
        WrapErrors(Pass().SkipChallenge(Pass().GetChallenges()[0].Record->entity_template_id()));
        RunUntilIdle();
    }
    GiveCoins(100 - CoinsHeld());
    const auto* begun = Pass().GetChallenges()[0].Record;
    WrapErrors(Enqueue(game::CreateScoreAchievementCommand(begun->entity_template_id(), 1)));
    OpenPage();
    Tap("RewardPassView/skipButton");
    EXPECT_EQ(Read("ConfirmSpendDialog/CurrencyLabel"), "5");
    PressBack();
    EXPECT_EQ(CoinsHeld(), 100);
    EXPECT_EQ(std::ranges::count(Pass().GetChallenges(), begun, &PassChallenge::Record), 1);
    Tap("RewardPassView/skipButton");
    Tap("ConfirmSpendDialog/YellowButton");
    EXPECT_EQ(CoinsHeld(), 95);
    EXPECT_EQ(std::ranges::count(Pass().GetChallenges(), begun, &PassChallenge::Record), 0);
}

TEST_F(RewardPassAtHomeTest, OnlyTheChallengeThatHeSawIsReplacedWhenTheyMoveOnUnderHisFinger) {
    ComeHome(0);
    OpenPage();
    GiveCoins(100 - CoinsHeld());
    const auto* strip = driver.Find("RewardPassView/carouselScroller")->Get<CarouselScroller>();
    const int shown = strip->MiddleIndex();
    const auto* seen = Pass().GetChallenges()[size_t(shown)].Record;
    const auto buttons = FindClickableButtons();
    const auto skip =
        std::ranges::find(buttons, "skipButton", [](const auto& found) { return found.button->node->Name(); });
    ASSERT_NE(skip, buttons.end());
    for (int i = 0; i < 200 && strip->MiddleIndex() == shown; ++i) driver.Wait(platform::Seconds(.05));
    ASSERT_NE(strip->MiddleIndex(), shown);
    platform::Input::Get().Press(0, skip->middle);
    driver.Wait(platform::Seconds(.1));
    platform::Input::Get().Release(0);
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 95);
    EXPECT_EQ(std::ranges::count(Pass().GetChallenges(), seen, &PassChallenge::Record), 0);
}

TEST_F(RewardPassAtHomeTest, EachTierPaysAlsoWhoHasBoughtTheTileElsewhere) {
    ComeHome(0);
    OpenPage();
    auto& record = GameState::Player->record;
    auto& pass = *record.mutable_reward_pass_state();
    ASSERT_GT(pass.tile_etid(), 0);
    (*record.mutable_cosmetic_state()->mutable_owned_tile_styles())[pass.tile_etid()] = true;
    pass.set_purchased_premium(true);
    Earn(2000);
    const int tiers = game::PassContent(*GameState::Player).tiers_size();
    const auto paid = Enqueue(game::CreateRewardPassClaimRewardsCommand(pass.event_id(), tiers - 1, true));
    RunUntilIdle();
    EXPECT_EQ(paid.Result().generic_grants_command_result().grants_size(), tiers);
    for (const bool isLastFetched : {false, true}) {
        pass.set_claimed_normal_tier_index(tiers - 1 - !isLastFetched);
        EXPECT_EQ(Pass().GetChallenges().empty(), isLastFetched) << "challenges remain until the last tier is claimed";
    }
}

TEST_F(RewardPassAtHomeTest, APassThatArrivesBeforeTheSeasonIsKnownIsForThatOne) {
    ComeHome(0);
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

TEST_F(RewardPassAtHomeTest, IsNoLongerSoldWhenItsSeasonEnds) {
    ComeHome(22);
    EXPECT_TRUE(CanComeUp("e_achievement_rp_w02"));
    EXPECT_FALSE(CanComeUp("e_achievement_rp_w07")) << "the season ends before this challenge can be completed";
    EXPECT_FALSE(CanComeUp("e_achievement_rp_02")) << "this challenge requires a running journey";
    OpenPage();
    Tap("RewardPassView/activate");
    ASSERT_TRUE(driver.IsShown("RewardPassPurchaseDialog/nextSeasonText")) << "the pass includes the next season";
    RunSampleSeasons(29);
    RunUntilIdle();
    EXPECT_FALSE(driver.IsShown("RewardPassPurchaseDialog"));
}

TEST_F(RewardPassAtHomeTest, WhatASeasonOwesIsFetchedInThePause) {
    ComeHome(0);
    Earn(30);
    GameState::Player->record.mutable_reward_pass_state()->set_purchased_premium(true);
    ComeHome(29);
    // The player has closed the dialog that opened automatically. The tab must still offer the reward.
    const int before = CoinsHeld();
    EXPECT_FALSE(Pass().IsActive());
    Tap("RewardPassTab");
    Tap("RewardPassEventOverDialog/claim");
    PressBack(); // closes the dialog that shows the reward
    EXPECT_FALSE(driver.IsShown("RewardPassEventOverDialog"));
    TurnDownAll();
    EXPECT_EQ(CoinsHeld(), before + 18);
    EXPECT_EQ(Pass().GetState().claimed_premium_tier_index(), 1);
    Tap("RewardPassTab");
    EXPECT_TRUE(driver.IsShown("RewardPassEventOverDialog/continue"));
    PressBack();
    RunSampleSeasons(30); // starts the next season while the home screen is open
    HomeEntries::Get().changed();
    Tap("RewardPassTab");
    EXPECT_TRUE(driver.IsShown("RewardPassView"));
    ComeHome(30);
    EXPECT_TRUE(Pass().IsActive());
    EXPECT_EQ(Pass().GetCurrencyAmount(), 0);
    EXPECT_EQ(CoinsHeld(), before + 18);
}

} // namespace client
