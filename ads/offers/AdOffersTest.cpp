#include "ads/offers/AdOffers.h"

#include "ads/ladder/AdLadder.h"
#include "ads/ladder/AdLadderDialog.h"
#include "ads/ladder/ShopAdLadderCard.h"
#include "ads/offers/AdOfferDialog.h"
#include "ads/offers/TrackingPrompts.h"
#include "ads/planner/InterstitialPlanner.h"
#include "economy/limited_offers/LTOBundleDialog.h"
#include "economy/offers/OfferDialog.h"
#include "economy/subscriptions/SubscriptionDialogs.h"
#include "game/GameTest.h"
#include "platform/devices/ProductStore.h"
#include "state/AdRevenue.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Grants.h"
#include "state/ISimulationManager.h"
#include "state/Tuning.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/places/HomeEntries.h"

namespace client {

using namespace std::chrono_literals;
using platform::Devices;
namespace KnownETs = game::KnownETs;

class AdOffersTest : public RunningGameTest {
protected:
    static game::Player& Record() { return GameState::Player->record; }
    static std::size_t CountShownVideos() { return Devices::Get().bridge.CallsOf("AdNetwork.Show").size(); }
    static void SetVariants(const std::map<std::string, int>& variants) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(variants)));
    }
    /// Closes the dialogs that show the rewards.
    void CloseRewards() {
        while (ServiceLocator::UI->IsDialogOpen()) PressBack();
    }
};

TEST_F(AdOffersTest, PlayersWithFewCoinsCanWatchAVideoForCoins) {
    GiveCoins(-CoinsHeld());
    UnlockByTurns(10);
    const auto& prompt = *PlannedPrompts::Get().Find(KnownETs::LowCoinsNonPayerDialog);
    EXPECT_TRUE(prompt.isAvailable(InterstitialContext::LobbyAuto));
    const auto wasAccepted = DisplayLowCoinsVideo();
    RunUntilIdle();
    Devices::Get().bridge.Script("AdNetwork.Show", {.answer = {{"finishes", false}}, .times = 1});
    Tap("AdOfferDialog/rv/mainButton");
    EXPECT_FALSE(wasAccepted.IsReady()) << "the offer stays open if the video is closed early";
    auto* dialog = ServiceLocator::UI->FindDialog<AdOfferDialog>();
    for (int tap = 0; tap < 2; ++tap) dialog->Choose(0);
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), 10);
    EXPECT_EQ(CountShownVideos(), 2U);
    CloseRewards();
    EXPECT_TRUE(wasAccepted.Result());
}

TEST_F(AdOffersTest, TheGiftForAVideoHasACooldown) {
    const int previousCoins = CoinsHeld();
    const auto wasAccepted = DisplayW2EPrompt();
    RunUntilIdle();
    Tap("AdOfferDialog/rv/mainButton");
    EXPECT_TRUE(wasAccepted.Result());
    EXPECT_EQ(CoinsHeld(), previousCoins + 5);
    EXPECT_FALSE(DisplayW2EPrompt().Result());
}

TEST_F(AdOffersTest, AFailedSubscriptionShowsOneMessage) {
    SetVariants({{"tired_of_ads", 1}});
    const auto offer = DisplayTiredOfAds();
    RunUntilIdle();
    for (const int error : {platform::ProductStore::cancelled, 3}) {
        Devices::Get().bridge.Script("ProductStore.Buy", {.error = platform::DeviceError{error}, .times = 1});
        Tap("AdOfferDialog/subscribe/mainButton");
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<AlertDialog>());
        PressBack();
        EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen<AlertDialog>());
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<AdOfferDialog>())
            << "the offer stays open after a failed purchase";
    }
}

TEST_F(AdOffersTest, ARunningOfferWithAlternativesReplacesThePackage) {
    Record().set_turns_completed(120);
    const auto* offerWithAlternatives =
        GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive("e_lto_secondary_02");
    game::LTOState& state = (*Record().mutable_lto_state())[offerWithAlternatives->entity_template_id()];
    state.set_entity_template_id(offerWithAlternatives->entity_template_id());
    *state.mutable_expires_on() = game::ToTimestamp(GameTime::Now() + 1h);
    const int previousCoins = CoinsHeld();
    const auto offer = DisplayRVOffer(2); // also sells a pack of 100 coins, but the running offer replaces it
    RunUntilIdle();
    Tap("AdOfferDialog/iap/mainButton");
    ASSERT_TRUE(ServiceLocator::UI->IsDialogOpen<LTOBundleDialog>());
    Tap("BundleItems[1]/buy");
    CloseRewards();
    EXPECT_EQ(CoinsHeld(), previousCoins + 600);
    EXPECT_TRUE(offer.Result());
}

TEST_F(AdOffersTest, PackagesTakeTurns) {
    std::vector<int> offeredPackages;
    for (int i = 0; i < 4; ++i) {
        const auto wasAccepted = DisplayLowCoins(KnownETs::LowCoinsPayerDialog);
        RunUntilIdle();
        offeredPackages.push_back(game::GetCounterValue(*GameState::Player, "low_coins_prev_package"));
        PressBack();
        EXPECT_FALSE(wasAccepted.Result());
    }
    EXPECT_EQ(std::set(offeredPackages.begin(), offeredPackages.end()).size(), 3U);
    EXPECT_EQ(offeredPackages[0], offeredPackages[3]);
}

TEST_F(AdOffersTest, AVideoInsteadOfAnAdGivesTimeWithoutAds) {
    const auto ad = std::make_shared<const InterstitialResult>(
        InterstitialResult{KnownETs::InterstitialAdEtid, "back_to_lobby", "test"});
    const int previousCoins = CoinsHeld();
    const auto video = DisplayVipOffer(ad);
    RunUntilIdle();
    Tap("AdOfferDialog/rv/mainButton");
    CloseRewards();
    EXPECT_TRUE(video.Result());
    EXPECT_EQ(CoinsHeld(), previousCoins + 10);
    EXPECT_TRUE(IsAdFree(Record(), GameTime::Now() + 2min));
    EXPECT_FALSE(IsAdFree(Record(), GameTime::Now() + 4min));

    const auto adChoice = DisplayVipOffer(ad);
    RunUntilIdle();
    Tap("AdOfferDialog/ad/plainButton");
    EXPECT_FALSE(adChoice.Result());
    EXPECT_EQ(CountShownVideos(), 2U);

    const auto subscription = DisplayVipOffer(ad);
    RunUntilIdle();
    Tap("AdOfferDialog/subscribe/secondaryButton");
    PressBack();
    EXPECT_FALSE(subscription.Result());
    EXPECT_EQ(CountShownVideos(), 3U) << "the ad is shown if the player does not subscribe";
}

TEST_F(AdOffersTest, MoreAdFreeTimeIsOfferedForADayAfterItEnds) {
    EXPECT_FALSE(CanDisplayAdFreeTimeUp()) << "the player has had no ad-free time yet";
    game::Grant adFreeGrant;
    adFreeGrant.set_grant_type(game::ExtendAdFreeGrant);
    adFreeGrant.set_grant_amount(30);
    WrapErrors(Enqueue(game::CreateRewardGrantsCommand({adFreeGrant}, game::GrantContextType::Admin)));
    EXPECT_FALSE(CanDisplayAdFreeTimeUp());
    ComeBackAfter(31min);
    ASSERT_TRUE(CanDisplayAdFreeTimeUp());
    UnlockByTurns(30);
    ServiceLocator::UI->AddHUDElement("UI/Lobby/AdsFreeHUDButton");
    for (const bool hasSubscribed : {true, false}) { // subscribers see no ads, so they must not get this offer
        Record().set_gratis_account(hasSubscribed);
        EXPECT_EQ(CanDisplayAdFreeTimeUp(), !hasSubscribed);
        EXPECT_EQ(IsAdFreeBundleForSale(), !hasSubscribed);
        RunUntilIdle();
        CloseOpenDialogs(); // closes the dialogs with the gifts for subscribers
        Tap("AdsFreeHUDButton/button");
        EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen());
        EXPECT_EQ(ServiceLocator::UI->IsDialogOpen<SubscriptionInformationDialog>(), hasSubscribed);
        PressBack();
    }
    const auto offer = DisplayAdFreeTimeUp();
    RunUntilIdle();
    EXPECT_TRUE(ServiceLocator::UI->IsDialogOpen<OfferDialog>());
    PressBack();
    ComeBackAfter(23h);
    EXPECT_TRUE(CanDisplayAdFreeTimeUp());
    ComeBackAfter(2h);
    EXPECT_FALSE(CanDisplayAdFreeTimeUp());
}

TEST_F(AdOffersTest, WithoutFreeTurnsThePlayerCanWatchAVideoOrLeave) {
    SetVariants({{"turns_rv", 3}}); // this variant allows 15 free turns a day
    Record().set_rv_daily_turns(15);
    const auto isAsked = [] { return ServiceLocator::UI->IsDialogOpen<AdOfferDialog>(); };
    Tap("PlayButton");
    ASSERT_TRUE(isAsked());
    EXPECT_EQ(Read("AdOfferDialog/body"), "Watch a video to play 10 more\nfree turns today");
    PressBack();
    EXPECT_FALSE(isAsked());
    EXPECT_TRUE(driver.IsShown("PlayButton")) << "closing the offer returns to the home screen";
    EXPECT_TRUE(GameState::DidSeeTurnExpired) << "required for the notification about new free turns";

    Tap("ContinueButton");
    ASSERT_TRUE(isAsked());
    Tap("AdOfferDialog/rv/mainButton");
    EXPECT_FALSE(isAsked());
    EXPECT_TRUE(driver.IsShown("StartGameBtn"));
    EXPECT_EQ(Record().rv_daily_turns(), 5);
    EXPECT_FALSE(GameState::DidSeeTurnExpired);
}

TEST_F(AdOffersTest, AllowingTrackingIsRewardedOnce) {
    SetVariants({{"feature_incentivized_idfa", 1}});
    const int previousCoins = CoinsHeld(), reward = game::Tuning(*GameState::Player).incentivized_idfa_amount();
    ASSERT_GT(reward, 0);
    const auto setTrackingStatus = [](int status) {
        Devices::Get().bridge.Script("ConsentGate.TrackingStatus", {.answer = status});
    };
    setTrackingStatus(3);
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), previousCoins) << "no reward unless the game has offered one";
    setTrackingStatus(2);
    const auto settings = DisplayAttReminder();
    RunUntilIdle();
    Tap("AdOfferDialog/confirm/mainButton");
    EXPECT_TRUE(settings.Result());
    EXPECT_EQ(CoinsHeld(), previousCoins) << "opening the settings is not rewarded";
    const auto reminder = DisplayAttReminder();
    RunUntilIdle();
    setTrackingStatus(3);
    RunUntilIdle();
    EXPECT_FALSE(reminder.Result());
    EXPECT_EQ(CoinsHeld(), previousCoins + reward);
    HomeEntries::Get().promptBecameDue();
    RunUntilIdle();
    EXPECT_EQ(CoinsHeld(), previousCoins + reward);
}

// --- The ladder

class AdLadderTest : public AdOffersTest {
protected:
    static constexpr int ladderEtid = KnownETs::FeatureW2ELadder;
    static game::AdLadderStep GetStep() {
        return game::GetAdLadderStep(*GameState::Player, ladderEtid, GameTime::Now());
    }
    static game::PlayerCommandResult ClaimStep() {
        const auto claimed = Enqueue(game::CreateClaimAdLadderRewardCommand(ladderEtid));
        return claimed.Result();
    }
};

TEST_F(AdLadderTest, EachStepIsGrantedOncePerPeriod) {
    const int steps = 5;
    for (int i = 0; i < steps; ++i) {
        EXPECT_EQ(GetStep().Tier, i);
        EXPECT_GT(ClaimStep().ad_ladder_reward().grants_size(), 0);
        if (i == 0) ComeBackAfter(12h);
    }
    EXPECT_FALSE(GetStep().Next);
    const auto extraClaim = ClaimStep();
    EXPECT_TRUE(extraClaim.successful());
    EXPECT_EQ(extraClaim.ad_ladder_reward().grants_size(), 0) << "no reward after the last step";
    ComeBackAfter(12h);
    EXPECT_EQ(GetStep().Tier, 0) << "the ladder restarts a day after the first step";
    ClaimStep();
    EXPECT_EQ(GetStep().Tier, 1);
}

TEST_F(AdLadderTest, ThePlayerClaimsStepsWithVideos) {
    const int previousCoins = CoinsHeld();
    const auto hasWatchedVideo = AdLadderDialog::Display(ladderEtid, AdLadderDialog::GiftLayout);
    RunUntilIdle();
    Tap("AdLadderDialog/claim");
    PressBack();
    EXPECT_EQ(CountShownVideos(), 0U) << "the first step needs no video";
    EXPECT_EQ(CoinsHeld(), previousCoins + 2);
    auto* dialog = ServiceLocator::UI->FindDialog<AdLadderDialog>();
    Devices::Get().bridge.Script("AdNetwork.Show", {.answer = {{"finishes", false}}, .times = 1});
    dialog->OnTapButton();
    RunUntilIdle();
    EXPECT_EQ(GetStep().Tier, 1) << "a video that is closed early does not count";
    for (int tap = 0; tap < 2; ++tap) dialog->OnTapButton();
    RunUntilIdle();
    EXPECT_EQ(CountShownVideos(), 2U);
    EXPECT_EQ(CoinsHeld(), previousCoins + 5);
    CloseRewards();
    EXPECT_TRUE(hasWatchedVideo.Result());

    UnlockByTurns(18);
    ComeBackAfter(1s);
    CloseRewards();
    Tap("W2ELadderButton/button"); // taps the button on the home screen
    Tap("AdLadderDialog/watch");
    EXPECT_EQ(GetStep().Tier, 3);
    EXPECT_EQ(CountShownVideos(), 3U);
}

TEST_F(AdLadderTest, TheShopCardClaimsTheNextStep) {
    auto& card = *ServiceLocator::UI->AddHUDElement("UI/Shop/ShopItems/AdLadder")->Get<ShopAdLadderCard>();
    card.Render(std::make_shared<game::ShopItem>());
    Tap("ShopAdLadderCard/claim");
    EXPECT_EQ(GetStep().Tier, 1);
    EXPECT_EQ(CountShownVideos(), 0U) << "the first step needs no video";
    CloseRewards();
    Tap("ShopAdLadderCard/watch");
    EXPECT_EQ(CountShownVideos(), 1U);
    CloseRewards();
    while (GetStep().Next) ClaimStep();
    card.Render(std::make_shared<game::ShopItem>());
    EXPECT_FALSE(driver.IsShown("ShopAdLadderCard/watch"));
    EXPECT_TRUE(driver.IsShown("ShopAdLadderCard/ladder"));
}

TEST_F(AdLadderTest, TheLadderOpensWhenThePlayerLeavesTheShopWithoutAPurchase) {
    const auto leaveShop = [&](const char* button = nullptr) {
        WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Default));
        RunUntilIdle();
        if (button) {
            Tap(button);
            CloseRewards();
        }
        PressBack();
        return ServiceLocator::UI->IsDialogOpen<AdLadderDialog>();
    };
    EXPECT_FALSE(leaveShop()) << "the ladder is not unlocked yet";
    UnlockByTurns(18);
    EXPECT_FALSE(leaveShop("ShopAdLadderCard/claim")) << "the player has claimed a step in the shop";
    ASSERT_TRUE(leaveShop());
    PressBack();
    EXPECT_FALSE(leaveShop()) << "the dialog was shown recently";
    while (GetStep().Next) ClaimStep();
    GameState::Player->record.mutable_flags()->erase("W2E_Viewed");
    EXPECT_FALSE(leaveShop()) << "all steps are claimed";
}

} // namespace client
