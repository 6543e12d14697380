#include "ads/planner/InterstitialPlanner.h"
#include "ui/places/HomeEntries.h"

#include "ads/videos/AdMediationManager.h"
#include "game/GameTest.h"
#include "lobby/motd/MOTDManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/UniversalGameConfiguration.h"
#include "ui/AdBar.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/loading/LoadingScreen.h"

namespace client {

namespace json = platform::json;
using platform::Devices;
using platform::Seconds;

class PlannerTest : public RunningGameTest {
protected:
    static void SetVariants(const std::map<std::string, int>& variants) {
        WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(variants)));
    }
    static platform::Task<bool> ThrowError() {
        throw std::runtime_error("no picture");
        co_return true;
    }
    static std::size_t CountShownAds() { return Devices::Get().bridge.CallsOf("AdNetwork.Show").size(); }
    static game::Player& Record() { return GameState::Player->record; }
    /// Simulates that the player has taken a turn and played for some minutes since the last ad.
    void MakeInterstitialsDue() {
        Record().set_turns_completed(30);
        game::SetCounter(*GameState::Player, "MatchesStarted", 5);
        GameState::HasSubmittedTurnSinceLastAd = true;
        driver.Wait(Seconds(400));
    }
    bool ShowPromptIfDue(const std::string& context) {
        const auto wasShown = ShowDuePrompt(Transition::Between, context);
        RunUntilIdle();
        return wasShown.IsReady() && wasShown.Result();
    }
};

TEST_F(PlannerTest, InterstitialsAreShownBetweenMatchesWithACooldown) {
    EXPECT_FALSE(ShowPromptIfDue("back_to_lobby")) << "new players see no interstitials";
    MakeInterstitialsDue();
    EXPECT_TRUE(ShowPromptIfDue("back_to_lobby"));
    EXPECT_EQ(CountShownAds(), 1U);
    EXPECT_FALSE(LoadingScreen::IsShowing());
    EXPECT_EQ(Record().forced_presentations().at(KnownETs::InterstitialAdEtid).reject_streak(), 0);
    GameState::HasSubmittedTurnSinceLastAd = true;
    EXPECT_FALSE(ShowPromptIfDue("back_to_lobby")) << "no interstitial right after another";
    Tap("PlayButton");
    driver.Wait(Seconds(901));
    PressBack();
    EXPECT_EQ(CountShownAds(), 2U) << "leaving a match shows an interstitial";
}

TEST_F(PlannerTest, NoPromptOpensOverADialogOrTutorial) {
    MakeInterstitialsDue();
    const auto result = AlertDialog::Display("You won", "");
    RunUntilIdle();
    EXPECT_FALSE(ShowPromptIfDue("back_to_lobby"));
    ServiceLocator::UI->CloseAllDialogs();
    {
        const game::TestHook runningTutorial(HomeEntries::Get().isTutorialRunning, [] { return true; });
        EXPECT_FALSE(ShowPromptIfDue("back_to_lobby"));
    }
    EXPECT_TRUE(ShowPromptIfDue("back_to_lobby"));
}

TEST_F(PlannerTest, PlayersWithoutAdsSeeNoInterstitials) {
    MakeInterstitialsDue();
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
    EXPECT_FALSE(ShowPromptIfDue("back_to_lobby"));
    Record().clear_ad_free_date();
    game::SetCounter(*GameState::Player, "admin_ads_disabled", 1);
    EXPECT_FALSE(ShowPromptIfDue("back_to_lobby"));
    EXPECT_EQ(CountShownAds(), 0U);
}

TEST_F(PlannerTest, AFailingPromptCountsAsRefusedAndStartsTheCooldown) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    static bool isAvailable;
    isAvailable = true;
    PlannedPrompts::Get().Add(
        KnownETs::FeatureXPromo,
        {.isAvailable = [](auto&) { return isAvailable; }, .show = &ThrowError, .isRateLimited = false});
    const auto findPrompt = [] { return FindDuePrompt(Transition::Home, InterstitialContext::LobbyAuto); };
    auto planned = findPrompt();
    ASSERT_TRUE(planned);
    EXPECT_EQ(planned->EntityTemplateId, KnownETs::FeatureXPromo);
    EXPECT_EQ(planned->Context, "level_auto");
    WrapErrors(DisplayPlanned(*planned));
    RunUntilIdle();
    EXPECT_EQ(Record().forced_presentations().at(KnownETs::FeatureXPromo).reject_streak(), 1);
    EXPECT_FALSE(findPrompt()) << "no prompt right after another";
    driver.Wait(Seconds(46));
    EXPECT_TRUE(findPrompt());
    isAvailable = false;
    EXPECT_FALSE(findPrompt());
}

TEST_F(PlannerTest, OffersWaitUntilTheMessageOfTheDayIsRead) {
    MakeInterstitialsDue();
    MOTD message;
    message.Id = 7;
    message.AlwaysLive = true;
    message.LiveDate = GameTime::Now() - std::chrono::hours(1);
    ServiceLocator::MOTDs = std::make_shared<MOTDManager>();
    ServiceLocator::MOTDs->AddMOTD(message);
    PlannedPrompts::Get().Add(KnownETs::FeatureVaravPromo,
                              {.isAvailable = [](auto&) { return true; }, .show = &ThrowError});
    for (const bool isUnread : {true, false}) {
        if (!isUnread) WrapErrors(Enqueue(game::CreateMarkMOTDSeenCommand(message.Id)));
        const auto planned = FindDuePrompt(Transition::Between, "back_to_lobby");
        EXPECT_EQ(planned && planned->EntityTemplateId == KnownETs::FeatureVaravPromo, !isUnread);
    }
}

/// The player plays for an hour, returns to the home screen every five minutes, and declines every offer.
TEST_F(PlannerTest, OffersDuringAnHourDifferAndKeepTheirDistance) {
    UnlockByTurns(60);
    MakeInterstitialsDue();
    game::SetCounter(*GameState::Player, "MatchesStarted", 20);
    ServiceLocator::MOTDs = std::make_shared<MOTDManager>(); // removes unread messages, which would delay the prompts
    std::vector<int> offers;
    int lastPromptMinute = -60;
    for (int minute = 0; minute < 60; minute += 5) {
        platform::MainLoop::Get().Advance(std::chrono::minutes(5));
        RunUntilIdle();
        GameState::HasSubmittedTurnSinceLastAd = true;
        const auto planned = FindDuePrompt(Transition::Between, InterstitialContext::BackToLobby);
        if (!planned) continue;
        EXPECT_GE(minute - lastPromptMinute, 10)
            << planned->EntityTemplateId << " follows the previous prompt too soon";
        lastPromptMinute = minute;
        if (planned->EntityTemplateId != KnownETs::InterstitialAdEtid) offers.push_back(planned->EntityTemplateId);
        WrapErrors(DisplayPlanned(*planned));
        RunUntilIdle();
        ServiceLocator::UI->CloseAllDialogs();
        RunUntilIdle();
    }
    EXPECT_GE(offers.size(), 2U);
    EXPECT_LE(offers.size(), 3U);
    EXPECT_EQ(std::set(offers.begin(), offers.end()).size(), offers.size()) << "each offer is shown at most once";
}

TEST_F(PlannerTest, UnderAnExperimentAnAdFollowsARefusal) {
    MakeInterstitialsDue();
    SetVariants({{"ad_chain_waterfall", 1}});
    static bool isAccepted;
    PlannedPrompts::Get().Add(KnownETs::FeatureVaravPromo,
                              {.isAvailable = [](auto&) { return true; },
                               .show = []() -> platform::Task<bool> { co_return isAccepted; },
                               .isRateLimited = false});
    for (const bool accepted : {true, false}) {
        isAccepted = accepted;
        EXPECT_TRUE(ShowPromptIfDue("back_to_lobby"));
        EXPECT_EQ(CountShownAds(), accepted ? 0U : 1U);
        driver.Wait(Seconds(60));
    }
}

TEST_F(PlannerTest, ExperimentsCombineAdsWithOffersOfAdFreeTime) {
    MakeInterstitialsDue();
    const struct {
        std::map<std::string, int> variants;
        int expectedPrompt, expectedNested;
    } cases[] = {{{}, KnownETs::InterstitialAdEtid, 0},
                 {{{"tired_of_ads", 1}}, KnownETs::InterstitialAdEtid, KnownETs::FeatureTiredOfAds},
                 {{{"vip_ad_interstitial_02", 1}}, KnownETs::VipAdInterstitialFeature, KnownETs::InterstitialAdEtid}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.expectedPrompt);
        SetVariants(c.variants);
        const auto planned = FindDuePrompt(Transition::Between, "view_next_match");
        ASSERT_TRUE(planned);
        EXPECT_EQ(planned->EntityTemplateId, c.expectedPrompt);
        EXPECT_EQ(planned->Nested ? planned->Nested->EntityTemplateId : 0, c.expectedNested);
    }
}

TEST_F(PlannerTest, OnlyHighCpmAdsAreShownAtTheStartOfATurn) {
    MakeInterstitialsDue();
    const auto findPrompt = [] { return FindDuePrompt(Transition::StartTurn, InterstitialContext::StartTurn); };
    EXPECT_FALSE(findPrompt());
    SetVariants({{"high_cpm_interstitials", 1}, {"high_cpm_itt_aggressive", 1}});
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    RunUntilIdle();
    ASSERT_TRUE(findPrompt());
    EXPECT_EQ(findPrompt()->EntityTemplateId, KnownETs::HighCpmInterstitialAdEtid);
}

TEST_F(PlannerTest, GameModesHaveTheirOwnRulesForAds) {
    const auto dueModes = [] {
        std::vector<std::string> due;
        for (const char* mode : {"solo_mode", "themed_daily", "sky_quest", "back_to_lobby"})
            if (GetModeInterstitial(mode)) due.emplace_back(mode);
        return due;
    };
    EXPECT_EQ(dueModes(), std::vector<std::string>()) << "new players see no interstitials";
    MakeInterstitialsDue();
    EXPECT_EQ(dueModes(), (std::vector<std::string>{"solo_mode", "themed_daily", "sky_quest"}));
    EXPECT_TRUE(GetDuelMatchInterstitialPrompt("duel_match", 0));
    EXPECT_FALSE(GetDuelMatchInterstitialPrompt("duel_match", 99));
    GameState::HasSubmittedTurnSinceLastAd = false;
    EXPECT_EQ(dueModes(), (std::vector<std::string>{"solo_mode", "sky_quest"}));
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
    EXPECT_TRUE(dueModes().empty());
}

// --- The banner

class BannerTest : public PlannerTest {
protected:
    BannerTest() {
        SetVariants({{"universal_game_configuration", 1}});
        // The empty configuration has no waiting time, so new players see the banner too.
        ServiceLocator::UniversalGameConfiguration->Init("{}");
        driver.Wait(Seconds(1));
    }
    bool IsBannerVisible() {
        RunUntilIdle();
        driver.Wait(Seconds(1));
        return driver.IsShown("MainAdBanner/plate");
    }
    float SceneHeight() const { return ServiceLocator::UI->Canvases().SceneCanvas->Size().y; }
};

TEST_F(PlannerTest, NewPlayersSeeNoBanner) {
    driver.Wait(Seconds(5));
    EXPECT_FALSE(ServiceLocator::UI->MainAdBarVisible());
}

TEST_F(BannerTest, TheSceneShrinksOnlyWhileTheBannerIsVisible) {
    ASSERT_TRUE(IsBannerVisible());
    const float heightWithBanner = SceneHeight();
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::seconds(30));
    EXPECT_FALSE(IsBannerVisible());
    EXPECT_GT(SceneHeight(), heightWithBanner + 100);
    driver.Wait(Seconds(30));
    EXPECT_TRUE(IsBannerVisible()) << "the ad-free time is over";
    EXPECT_EQ(SceneHeight(), heightWithBanner);
}

TEST_F(BannerTest, TheBannerStaysHiddenUntilNoScreenSuppressesIt) {
    auto& parent = *ServiceLocator::UI->Canvases().DialogCanvas;
    std::vector<platform::Node*> screens;
    for (const char* name : {"one", "another"}) {
        screens.push_back(&platform::Node::Create(name, &parent));
        screens.back()->Add<SuppressAdBar>();
    }
    EXPECT_FALSE(IsBannerVisible());
    platform::Destroy(screens[0]);
    EXPECT_FALSE(IsBannerVisible());
    platform::Destroy(screens[1]);
    EXPECT_TRUE(IsBannerVisible());
}

} // namespace client
