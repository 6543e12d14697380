#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "economy/wheel/GameFinishedPrizeWheelDialog.h"
#include "economy/wheel/PrizeWheelDialog.h"
#include "economy/wheel/ShopPrizeWheelDialog.h"
#include "game/GameTest.h"
#include "platform/core/Dates.h"
#include "simulation/VideoReward.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/TestHook.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/PlannedPrompts.h"

namespace client {

class PrizeWheelTest : public RunningGameTest {
protected:
    const game::PrizeWheelComponent& shopWheel =
        *ET::Find<game::PrizeWheelComponent>(game::KnownETs::FeatureShopPrizeWheel);
    static game::PrizeWheelComponent CreateWheel(std::initializer_list<std::pair<int, float>> amountsWithChances) {
        game::PrizeWheelComponent wheel;
        wheel.set_picks(int(amountsWithChances.size()));
        auto& table = *wheel.add_tables();
        for (const auto& [amount, chance] : amountsWithChances) {
            auto& item = *table.add_items();
            item.mutable_grant()->set_grant_type(game::ResourceGrant);
            item.mutable_grant()->set_grant_subject_id(game::KnownETs::Coins);
            item.mutable_grant()->set_grant_amount(amount);
            item.set_chance(chance);
            item.set_pick_weight(1);
        }
        return wheel;
    }
    game::PrizeWheelItems ItemsOf(const game::PrizeWheelComponent& wheel, float multiplier = -1) const {
        return game::GetPrizeWheelItems(wheel, *GameState::Player, GameTime::Now(), multiplier);
    }
    void OpenWheel() {
        HomeEntries::Get().OpenFeature(game::KnownETs::FeatureShopPrizeWheel, "test");
        RunUntilIdle();
    }
};

TEST_F(PrizeWheelTest, ShowsTheSameWheelEachTimeWithAmountsRoundedToEven) {
    auto wheel = CreateWheel({{1, 0}, {3, 0}, {5, 0}, {7, 0}});
    wheel.mutable_tables(0)->mutable_items(2)->set_first_spin_reward(true);
    wheel.set_picks(3);
    const auto first = ItemsOf(wheel, 2.5f), second = ItemsOf(wheel, 2.5f);
    ASSERT_EQ(first.Items.size(), 3u);
    std::set<int> amounts;
    for (std::size_t i = 0; i < 3; ++i) {
        EXPECT_EQ(first.Items[i].grant().grant_amount(), second.Items[i].grant().grant_amount());
        amounts.insert(first.Items[i].grant().grant_amount());
    }
    ASSERT_GE(first.FirstSpinPrizeIndex, 0);
    // The amount is 5 * 2.5 = 12.5, which is rounded to the even number.
    EXPECT_EQ(first.Items[std::size_t(first.FirstSpinPrizeIndex)].grant().grant_amount(), 12);
    for (const int amount : amounts) EXPECT_TRUE(amount == 2 || amount == 8 || amount == 12 || amount == 18) << amount;
}

TEST_F(PrizeWheelTest, PrizesWinAsOftenAsTheirChanceSays) {
    const struct {
        const char* name;
        std::initializer_list<std::pair<int, float>> wheel;
        std::map<int, double> probabilities;
    } cases[] = {{"prizes without a chance share the rest", {{1, .5f}, {2, 0}, {3, 0}}, {{1, .5}, {2, .25}, {3, .25}}},
                 {"chances that add up to more than 100 %", {{1, .5f}, {2, 1}}, {{1, 1 / 3.}, {2, 2 / 3.}}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto items = ItemsOf(CreateWheel(c.wheel)).Items;
        std::map<int, double> won;
        constexpr int spins = 4000;
        for (int i = 0; i < spins; ++i)
            won[items[std::size_t(game::ChooseWinningPrize(*GameState::Player, items))].grant().grant_amount()] +=
                1. / spins;
        for (const auto& [amount, probability] : c.probabilities) EXPECT_NEAR(won[amount], probability, .05) << amount;
    }
}

TEST_F(PrizeWheelTest, PrizeIsStoredUntilCollectedAndGrantedOnce) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    const game::TestHook ads(game::FeatureHooks::IsInterstitialReady, [] { return false; });
    OpenWheel();
    driver.Tap("spin");
    ASSERT_TRUE(GameState::Player->record.has_shop_prize_wheel_grant())
        << "the prize must be saved before the wheel turns";
    driver.Tap("close");
    driver.Wait(platform::Seconds(6));
    ASSERT_TRUE(driver.IsShown("prizeWaits")) << "the dialog must not close while the wheel turns";

    GiveCoins(20 - CoinsHeld());
    const game::Grant first = GameState::Player->record.shop_prize_wheel_grant();
    driver.Tap("againCoins");
    driver.Wait(platform::Seconds(6));
    const game::Grant second = GameState::Player->record.shop_prize_wheel_grant();
    EXPECT_FALSE((game::WheelPrize{first.grant_subject_id(), first.grant_amount()}.Is(second)));
    EXPECT_EQ(CoinsHeld(), 0);
    GiveCoins(20);

    const auto heldAmount = [&] {
        return game::GetResourceValue(*GameState::Player, second.grant_subject_id(), GameTime::Now());
    };
    const int before = heldAmount(), paid = second.grant_subject_id() == game::KnownETs::Coins ? 20 : 0;
    const auto claim = ServiceLocator::ShopPrizeWheel->Claim(WheelPayment::Coins),
               secondClaim = ServiceLocator::ShopPrizeWheel->Claim(WheelPayment::Coins);
    RunUntilIdle();
    EXPECT_TRUE(claim.Result());
    EXPECT_FALSE(secondClaim.Result());
    EXPECT_EQ(heldAmount(), before + second.grant_amount() - paid);
    EXPECT_FALSE(GameState::Player->record.has_shop_prize_wheel_grant());
}

TEST_F(PrizeWheelTest, MissingCoinsOpenTheShopAndKeepThePrize) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    const game::TestHook ads(game::FeatureHooks::IsInterstitialReady, [] { return false; });
    for (const bool isFromShop : {false, true}) {
        SCOPED_TRACE(isFromShop);
        if (isFromShop) {
            WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
            RunUntilIdle();
            Tap("ShopDialog/wheel");
        } else {
            OpenWheel();
        }
        if (driver.IsShown("spin")) driver.Tap("spin");
        driver.Wait(platform::Seconds(6));
        GiveCoins(19 - CoinsHeld());
        driver.Tap("againCoins");
        RunUntilIdle();
        driver.Tap("ShopDialog/close");
        RunUntilIdle();
        EXPECT_FALSE(driver.IsShown("ShopDialog"));
        EXPECT_TRUE(GameState::Player->record.has_shop_prize_wheel_grant());
    }

    const game::TestHook ad(game::FeatureHooks::IsInterstitialReady, [] { return true; });
    OpenWheel();
    const std::string first = GameState::Player->record.shop_prize_wheel_grant().SerializeAsString();
    {
        const game::TestHook video(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
        {
            const game::TestHook cancelledVideo(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
            const int spins = GameState::Player->record.shop_prize_wheel_spins();
            for (const char* button : {"claimVideo", "againVideo"}) {
                Tap(button);
                EXPECT_EQ(GameState::Player->record.shop_prize_wheel_grant().SerializeAsString(), first) << button;
            }
            EXPECT_EQ(GameState::Player->record.shop_prize_wheel_spins(), spins)
                << "a video that was closed early must not count as a spin";
        }
        const game::TestHook watched(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
        Tap("againVideo");
    }
    const game::Grant second = GameState::Player->record.shop_prize_wheel_grant();
    EXPECT_NE(second.SerializeAsString(), first);
    const auto heldAmount = [&] {
        return game::GetResourceValue(*GameState::Player, second.grant_subject_id(), GameTime::Now());
    };
    const int before = heldAmount();
    Tap("claimVideo");
    EXPECT_EQ(heldAmount(), before + second.grant_amount());
    EXPECT_FALSE(GameState::Player->record.has_shop_prize_wheel_grant());
    PressBack();
    EXPECT_FALSE(driver.IsShown("claimVideo")) << "a claimed prize is not offered again";
}

TEST_F(PrizeWheelTest, OpensAutomaticallyOnlyIfNotSeenRecently) {
    GameState::Player->record.set_turns_completed(100);
    const auto isOffered = [] {
        return PlannedPrompts::Get().Find(game::KnownETs::FeatureShopPrizeWheel)->isAvailable("lobby_auto_pop");
    };
    ASSERT_TRUE(isOffered());
    OpenWheel();
    driver.Tap("close");
    RunUntilIdle();
    EXPECT_FALSE(isOffered()) << "the wheel must not open automatically right after a visit";
    ComeBackAfter(std::chrono::hours(3));
    EXPECT_TRUE(isOffered());
    game::SetTimer(*GameState::Player, "infinite_roulette",
                   std::int64_t(platform::ToUnixTime(GameTime::Now() + std::chrono::hours(9999))));
    EXPECT_TRUE(isOffered()) << "a timestamp in the future must not block the wheel";
}

TEST_F(PrizeWheelTest, TheTenthSpinWinsFiftyCoins) {
    auto& player = GameState::Player->record;
    const auto now = GameTime::Now(), last = now - std::chrono::hours(1);
    *player.mutable_last_rolled_shop_wheel_grant_time() = game::ToTimestamp(last);
    player.set_shop_prize_wheel_spins(9);
    GiveCoins(20);
    WrapErrors(ServiceLocator::ShopPrizeWheel->Spin(WheelPayment::Coins));
    RunUntilIdle();
    EXPECT_TRUE((game::WheelPrize{game::KnownETs::Coins, 50}.Is(player.shop_prize_wheel_grant())));
    EXPECT_EQ(player.shop_prize_wheel_spins(), 10);
    EXPECT_EQ(game::NextFreeWheelSpin(player, now), last + std::chrono::hours(12))
        << "a paid spin must not delay the free one";
    player.clear_last_rolled_shop_wheel_grant_time();
    WrapErrors(ServiceLocator::ShopPrizeWheel->Spin(WheelPayment::Free));
    RunUntilIdle();
    EXPECT_EQ(player.shop_prize_wheel_spins(), 1) << "a free spin resets the number of spins";
}

TEST_F(PrizeWheelTest, FreeSpinComesEveryTwelveHoursDespiteAWrongClock) {
    using namespace std::chrono_literals;
    auto& player = GameState::Player->record;
    const auto now = GameTime::Now();
    const struct {
        const char* name;
        std::chrono::seconds sinceLast;
        bool isReady;
    } cases[] = {{"just now", 0s, false},
                 {"one second too early", 12h - 1s, false},
                 {"on time", 12h, true},
                 {"the clock was years ahead", -20000h, true}};
    for (const auto& c : cases) {
        *player.mutable_last_rolled_shop_wheel_grant_time() = game::ToTimestamp(now - c.sinceLast);
        EXPECT_EQ(game::NextFreeWheelSpin(player, now) <= now, c.isReady) << c.name;
    }
}

// --- PrizeWheelDialog, and the wheel after a match

class WheelDialogTest : public PrizeWheelTest {
protected:
    /// Returns the total number of the player's coins, gems and power-ups.
    static int TotalHeldAmount() {
        int sum = 0;
        for (const int etid : {game::KnownETs::Coins, game::KnownETs::ResourceGems, game::KnownETs::PowerUpHint,
                               game::KnownETs::PowerUpSwap, game::KnownETs::PowerUpTimeExtend})
            sum += game::GetResourceValue(*GameState::Player, etid, GameTime::Now());
        return sum;
    }
    void Open(int wheel, WheelOffer offer) {
        WrapErrors(PrizeWheelDialog::Display(wheel, std::move(offer)));
        RunUntilIdle();
    }
    static bool IsOpen() { return ServiceLocator::UI->IsDialogOpen<PrizeWheelDialog>(); }
};

TEST_F(WheelDialogTest, VideoSpinIsGrantedBeforeTheWheelTurns) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const int before = TotalHeldAmount();
    {
        const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveNoVideo);
        Open(game::KnownETs::PrizeWheelNonHighCpm, VideoWheel{{game::CreateSetFlagCommand("spun", 1)}});
        Tap("spinVideo");
        EXPECT_EQ(TotalHeldAmount(), before);
        EXPECT_FALSE(game::CheckFlag(*GameState::Player, "spun"));
    }
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    driver.Tap("spinVideo");
    driver.Wait(platform::Seconds(.5));
    const int after = TotalHeldAmount();
    EXPECT_GT(after, before);
    EXPECT_TRUE(game::CheckFlag(*GameState::Player, "spun"));
    RunUntilIdle();
    EXPECT_EQ(TotalHeldAmount(), after) << "the prize must be granted only once";
    Tap("take");
    EXPECT_FALSE(IsOpen());

    WrapErrors(PrizeWheelDialog::Display(game::KnownETs::FeaturePrizeWheel, VideoWheel{}, true));
    RunUntilIdle();
    for (const auto& [button, stays] : {std::pair("GreyButton", true), {"RedButton", false}}) {
        PressBack();
        Tap(button);
        EXPECT_EQ(IsOpen(), stays);
    }
}

TEST_F(WheelDialogTest, TheFreeSpinComesOnceADay) {
    Open(game::KnownETs::PrizeWheelFree, DailyWheel{});
    Tap("spin");
    ServiceLocator::UI->CloseAllDialogs();
    RunUntilIdle();
    EXPECT_FALSE(PrizeWheelDialog::IsDailySpinReady());
    ComeBackAfter(UntilMidnight());
    EXPECT_TRUE(PrizeWheelDialog::IsDailySpinReady());
}

TEST_F(WheelDialogTest, PaidWheelShowsTheChanceOfEachPrize) {
    const auto chances = [] {
        std::multiset<std::string> shown;
        for (const auto* text : ServiceLocator::UI->FindDialog<PrizeWheelDialog>()->node->GetAllBelow<platform::Text>())
            if (text->node->Name() == "chanceText" && text->node->IsActiveInTree()) shown.insert(text->GetText());
        return shown;
    };
    Open(game::KnownETs::PrizeWheelIapPayer, OwnedWheel{game::KnownETs::IapPrizeWheelPayer});
    EXPECT_EQ(chances(), (std::multiset<std::string>{"2%", "3%", "10%", "10%", "15%", "15%", "20%", "25%"}));
    const int before = TotalHeldAmount();
    Tap("buy");
    EXPECT_EQ(platform::Devices::Get().bridge.CallsOf("ProductStore.Buy").size(), 1u);
    EXPECT_GT(TotalHeldAmount(), before);
    ServiceLocator::UI->CloseAllDialogs();
    RunUntilIdle();
    Open(game::KnownETs::PrizeWheelFree, DailyWheel{});
    EXPECT_TRUE(chances().empty());
}

TEST_F(WheelDialogTest, UnusedSpinsAreKeptForLater) {
    WrapErrors(Enqueue(game::CreateRewardGrantsCommand(
        {Reward(game::PrizeWheelSpinGrant, game::KnownETs::PrizeWheelFree, 3)}, game::GrantContextType::Admin)));
    const int before = TotalHeldAmount();
    const auto wheel = PrizeWheelDialog::DisplayOwned();
    RunUntilIdle();
    const auto wedges = driver.Find("WheelDialog/wedgeContainer")->Children();
    const auto* top = *std::ranges::max_element(wedges, {}, [](auto* wedge) { return wedge->WorldPosition().y; });
    EXPECT_EQ(top->Find("amountText")->Get<platform::Text>()->GetText(), std::to_string(TotalHeldAmount() - before));
    const auto* highlight = driver.Find("WheelDialog/won")->Get<platform::Image>();
    EXPECT_EQ(highlight->Opacity(), 1) << "the won prize is highlighted";
    Tap("take");
    EXPECT_EQ(highlight->Opacity(), 0);
    PressBack();
    EXPECT_FALSE(IsOpen());
    EXPECT_EQ(CountOwnedSpins(game::KnownETs::PrizeWheelFree), 2);
}

TEST_F(WheelDialogTest, OwnedSpinsOpenOnTheHomeScreenUntilUsed) {
    WrapErrors(Enqueue(game::CreateRewardGrantsCommand(
        {Reward(game::PrizeWheelSpinGrant, game::KnownETs::PrizeWheelFree, 2)}, game::GrantContextType::Admin)));
    RunUntilIdle();
    const int before = TotalHeldAmount();
    ServiceLocator::SimulationManager->ForceSave();
    Start(); // restarts the game; the home screen then opens the wheel
    EXPECT_EQ(CountOwnedSpins(game::KnownETs::PrizeWheelFree), 1) << "the first spin starts automatically";
    ASSERT_TRUE(IsOpen());
    Tap("take");
    Tap("spin");
    Tap("take");
    EXPECT_EQ(FindOwnedSpin(), 0);
    EXPECT_GE(TotalHeldAmount(), before + 2);
    EXPECT_FALSE(IsOpen());

    WrapErrors(Enqueue(game::CreateRewardGrantsCommand(
        {Reward(game::PrizeWheelSpinGrant, game::KnownETs::PrizeWheelFree, 2)}, game::GrantContextType::Admin)));
    const auto won = UseOwnedSpins(); // uses both spins at once, without showing the wheel
    RunUntilIdle();
    EXPECT_EQ(won.Result().size(), 2u);
    EXPECT_EQ(FindOwnedSpin(), 0);
}

TEST_F(WheelDialogTest, InfiniteWheelStoresThePrizeUntilPaid) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return false; });
    const game::TestHook ads(game::FeatureHooks::IsInterstitialReady, [] { return false; });
    GiveCoins(100 - CoinsHeld());
    Open(game::KnownETs::PrizeWheelNonHighCpm, InfiniteWheel{});
    EXPECT_EQ(Read("collectingLabel"), "Collecting the prize costs 20 coins")
        << "the price is shown before the first spin";
    Tap("spin");
    const int before = TotalHeldAmount();
    EXPECT_EQ(CoinsHeld(), 100);
    Tap("againCoins");
    EXPECT_EQ(TotalHeldAmount(), before - 20);
    const std::string won = Read("prizeLabel");
    ServiceLocator::SimulationManager->ForceSave();
    Start(); // restarts the game before the player pays for the prize
    game::FeatureHooks::IsRewardedVideoAvailable = game::FeatureHooks::IsInterstitialReady = [] { return false; };
    Open(game::KnownETs::PrizeWheelNonHighCpm, InfiniteWheel{});
    EXPECT_EQ(Read("prizeLabel"), won);
    EXPECT_TRUE(driver.IsShown("againFree")) << "each visit has a free spin";
    EXPECT_FALSE(driver.IsShown("againCoins"));
    Tap("claimCoins");
    EXPECT_GT(TotalHeldAmount(), before - 40);
    ServiceLocator::UI->CloseAllDialogs();
    RunUntilIdle();
    Open(game::KnownETs::PrizeWheelNonHighCpm, InfiniteWheel{});
    EXPECT_TRUE(driver.IsShown("spin")) << "the claimed prize is not offered again";
}

TEST_F(WheelDialogTest, EventCanForceThePrize) {
    const game::TestHook videos(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const auto forcedPrize = [](bool isFree) { return game::WheelPrize{game::KnownETs::Coins, isFree ? 50 : 10}; };
    const auto freeSpinsLeft = [] { return 1 - game::GetFlag(*GameState::Player, "spun", 0); };
    const auto useFreeSpin = [] { return std::vector{game::CreateSetFlagCommand("spun", 1)}; };
    Open(game::KnownETs::PrizeWheelNonHighCpm,
         InfiniteWheel{.FreeSpins = freeSpinsLeft, .UseFreeSpin = useFreeSpin, .ForcedPrize = forcedPrize});
    Tap("spin");
    EXPECT_EQ(Read("prizeLabel"), "x50");
    EXPECT_EQ(freeSpinsLeft(), 0) << "the free spin is used up";
    const game::TestHook watched(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    Tap("againVideo");
    EXPECT_EQ(Read("prizeLabel"), "x10");
}

TEST_F(WheelDialogTest, GameFinishedWheelAcceptsVideosAndInterstitials) {
    static bool hasVideo;
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return hasVideo; });
    const game::TestHook ad(game::FeatureHooks::IsInterstitialReady, [] { return true; });
    const auto spin = [this](int etid) {
        const int before = game::GetResourceValue(*GameState::Player, etid, GameTime::Now());
        WrapErrors(GameFinishedPrizeWheelDialog::DisplayGameFinished());
        RunUntilIdle();
        Tap("spinButton");
        if (driver.IsShown("spinButton")) Tap("spinButton"); // if no ad was shown, the button remains for another try
        const int won = game::GetResourceValue(*GameState::Player, etid, GameTime::Now()) - before;
        EXPECT_FALSE(driver.IsShown("spinButton"));
        PressBack();
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
        ServiceLocator::UI->CloseAllDialogs();
        RunUntilIdle();
        return won;
    };
    static int videosBegun;
    videosBegun = 0;
    const game::TestHook videos(game::FeatureHooks::WatchRewardedVideo,
                                [](game::RewardedVideoOffer offer) -> platform::Task<game::WatchedVideo> {
                                    if (++videosBegun == 1) return GiveNoVideo(std::move(offer));
                                    return GiveVideoReward(std::move(offer));
                                });
    hasVideo = true;
    EXPECT_EQ(spin(game::KnownETs::Coins), 2);
    EXPECT_EQ(videosBegun, 2) << "a video that was closed early wins nothing";
    hasVideo = false;
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"game_finished_roulette", 1}})));
    game::SetCounter(*GameState::Player, "game_finished_pw_seen", 12);
    EXPECT_TRUE(GameFinishedPrizeWheelDialog::ShouldShow());
    EXPECT_EQ(spin(game::KnownETs::PowerUpTimeExtend), 1);
    EXPECT_FALSE(GameFinishedPrizeWheelDialog::ShouldShow()) << "the wheel is hidden after all 13 prizes";
}

TEST_F(WheelDialogTest, ExperimentLetsNewPlayersWinTheBestPrizesFirst) {
    const game::TestHook ready(game::FeatureHooks::IsRewardedVideoAvailable, [] { return true; });
    const game::TestHook watched(game::FeatureHooks::WatchRewardedVideo, &GiveVideoReward);
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"ftue_details", 1}})));
    WrapErrors(GameFinishedPrizeWheelDialog::DisplayGameFinished());
    RunUntilIdle();
    Tap("spin");
    EXPECT_EQ(Read("prizeLabel"), "x25");
    Tap("againVideo");
    EXPECT_EQ(Read("prizeLabel"), "x5");
    const int before = CoinsHeld();
    Tap("claimVideo");
    EXPECT_EQ(CoinsHeld(), before + 5);
    EXPECT_EQ(game::GetFlag(*GameState::Player, "inf_prize_jackpot", 0), 500) << "no guaranteed prizes are left";
}

TEST_F(WheelDialogTest, SeasonSelectsTheLayout) {
    const struct {
        const char* name;
        int month, day;
        const char* layout;
    } cases[] = {{"winter", 12, 24, "UI/Dialogs/PrizeWheelDialogWinter"},
                 {"after new year", 1, 3, "UI/Dialogs/PrizeWheelDialogWinter"},
                 {"spring", 4, 3, "UI/Dialogs/PrizeWheelDialog"},
                 {"Halloween", 10, 31, "UI/Dialogs/PrizeWheelDialogHalloween"}};
    for (const auto& c : cases) {
        const auto day = platform::StartOf(std::chrono::year(2031) / c.month / c.day);
        EXPECT_EQ(PrizeWheelDialog::GetAssetName(day), c.layout) << c.name;
    }
}

} // namespace client
