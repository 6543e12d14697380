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
    static platform::Task<bool> Fail() {
        throw std::runtime_error("no picture");
        co_return true;
    }
    static std::size_t AdsShown() { return Devices::Get().bridge.CallsOf("AdNetwork.Show").size(); }
    static game::Player& Record() { return GameState::Player->record; }
    /// Simulates that the player has just taken a turn, after playing for some minutes.
    void BeLateInSession() {
        Record().set_turns_completed(30);
        game::SetCounter(*GameState::Player, "MatchesStarted", 5);
        GameState::HasSubmittedTurnSinceLastAd = true;
        driver.Wait(Seconds(400));
    }
    bool Prompt(const std::string& context) {
        const auto shown = ShowDuePrompt(Transition::Between, context);
        RunUntilIdle();
        return shown.IsReady() && shown.Result();
    }
};

TEST_F(PlannerTest, AnInterstitialComesNowAndThenBetweenMatches) {
    EXPECT_FALSE(Prompt("back_to_lobby")) << "new players see no interstitials";
    BeLateInSession();
    EXPECT_TRUE(Prompt("back_to_lobby"));
    EXPECT_EQ(AdsShown(), 1U);
    EXPECT_FALSE(LoadingScreen::IsShowing());
    EXPECT_EQ(Record().forced_presentations().at(KnownETs::InterstitialAdEtid).reject_streak(), 0);
    GameState::HasSubmittedTurnSinceLastAd = true;
    EXPECT_FALSE(Prompt("back_to_lobby")) << "no interstitial right after another";
    Tap("PlayButton");
    driver.Wait(Seconds(901));
    PressBack();
    EXPECT_EQ(AdsShown(), 2U) << "leaving a match shows an interstitial";
}

TEST_F(PlannerTest, NothingLiesOnWhatThePlayerReads) {
    BeLateInSession();
    const auto result = AlertDialog::Display("You won", "");
    RunUntilIdle();
    EXPECT_FALSE(Prompt("back_to_lobby"));
    ServiceLocator::UI->CloseAllDialogs();
    {
        const game::TestHook lesson(HomeEntries::Get().isTutorialRunning, [] { return true; });
        EXPECT_FALSE(Prompt("back_to_lobby"));
    }
    EXPECT_TRUE(Prompt("back_to_lobby"));
}

TEST_F(PlannerTest, WhoHasPaidForQuietSeesNone) {
    BeLateInSession();
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::hours(1));
    EXPECT_FALSE(Prompt("back_to_lobby"));
    Record().clear_ad_free_date();
    game::SetCounter(*GameState::Player, "admin_ads_disabled", 1);
    EXPECT_FALSE(Prompt("back_to_lobby"));
    EXPECT_EQ(AdsShown(), 0U);
}

/// If a prompt fails with an error, that counts as a refusal and starts the usual cooldown.
TEST_F(PlannerTest, APromptOfAFeatureIsPacedAndMayFail) {
    game::SetCounter(*GameState::Player, "MatchesStarted", 5);
    static bool isAvailable;
    isAvailable = true;
    PlannedPrompts::Get().Add(KnownETs::FeatureXPromo,
                              {.isAvailable = [](auto&) { return isAvailable; }, .show = &Fail, .isPaced = false});
    const auto ask = [] { return FindDuePrompt(Transition::Home, InterstitialContext::LobbyAuto); };
    auto planned = ask();
    ASSERT_TRUE(planned);
    EXPECT_EQ(planned->EntityTemplateId, KnownETs::FeatureXPromo);
    EXPECT_EQ(planned->Context, "level_auto");
    WrapErrors(DisplayPlanned(*planned));
    RunUntilIdle();
    EXPECT_EQ(Record().forced_presentations().at(KnownETs::FeatureXPromo).reject_streak(), 1);
    EXPECT_FALSE(ask()) << "no prompt right after another";
    driver.Wait(Seconds(46));
    EXPECT_TRUE(ask());
    isAvailable = false;
    EXPECT_FALSE(ask());
}

TEST_F(PlannerTest, NoOfferComesBeforeTheMessageOfTheDay) {
    BeLateInSession();
    MOTD message;
    message.Id = 7;
    message.AlwaysLive = true;
    message.LiveDate = GameTime::Now() - std::chrono::hours(1);
    ServiceLocator::MOTDs = std::make_shared<MOTDManager>();
    ServiceLocator::MOTDs->AddMOTD(message);
    PlannedPrompts::Get().Add(KnownETs::FeatureVaravPromo, {.isAvailable = [](auto&) { return true; }, .show = &Fail});
    for (const bool unread : {true, false}) {
        if (!unread) WrapErrors(Enqueue(game::CreateMarkMOTDSeenCommand(message.Id)));
        const auto planned = FindDuePrompt(Transition::Between, "back_to_lobby");
        EXPECT_EQ(planned && planned->EntityTemplateId == KnownETs::FeatureVaravPromo, !unread);
    }
}

/// The player plays for an hour, returns to the home screen every five minutes, and declines every offer.
TEST_F(PlannerTest, AnEveningBringsSeveralOffersAndLeavesRoomBetweenThem) {
    UnlockByTurns(60);
    BeLateInSession();
    game::SetCounter(*GameState::Player, "MatchesStarted", 20);
    ServiceLocator::MOTDs = std::make_shared<MOTDManager>(); // removes unread messages, which would delay the prompts
    std::vector<int> offers;
    int last = -60;
    for (int minute = 0; minute < 60; minute += 5) {
        platform::MainLoop::Get().Advance(std::chrono::minutes(5));
        RunUntilIdle();
        GameState::HasSubmittedTurnSinceLastAd = true;
        const auto planned = FindDuePrompt(Transition::Between, InterstitialContext::BackToLobby);
        if (!planned) continue;
        EXPECT_GE(minute - last, 10) << planned->EntityTemplateId << " follows the previous prompt too soon";
        last = minute;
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

/// Under an experiment, an ad follows if the player declines an offer. No ad follows if the player accepts.
TEST_F(PlannerTest, AnAdFollowsARefusalUnderAnExperiment) {
    BeLateInSession();
    SetVariants({{"ad_chain_waterfall", 1}});
    static bool isAccepted;
    PlannedPrompts::Get().Add(KnownETs::FeatureVaravPromo,
                              {.isAvailable = [](auto&) { return true; },
                               .show = []() -> platform::Task<bool> { co_return isAccepted; },
                               .isPaced = false});
    for (const bool accepted : {true, false}) {
        isAccepted = accepted;
        EXPECT_TRUE(Prompt("back_to_lobby"));
        EXPECT_EQ(AdsShown(), accepted ? 0U : 1U);
        driver.Wait(Seconds(60));
    }
}

TEST_F(PlannerTest, ExperimentsOfferQuietBesideAnAd) {
    BeLateInSession();
    const struct {
        std::map<std::string, int> variants;
        int shown, nested;
    } cases[] = {{{}, KnownETs::InterstitialAdEtid, 0},
                 {{{"tired_of_ads", 1}}, KnownETs::InterstitialAdEtid, KnownETs::FeatureTiredOfAds},
                 {{{"vip_ad_interstitial_02", 1}}, KnownETs::VipAdInterstitialFeature, KnownETs::InterstitialAdEtid}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.shown);
        SetVariants(c.variants);
        const auto planned = FindDuePrompt(Transition::Between, "view_next_match");
        ASSERT_TRUE(planned);
        EXPECT_EQ(planned->EntityTemplateId, c.shown);
        EXPECT_EQ(planned->Nested ? planned->Nested->EntityTemplateId : 0, c.nested);
    }
}

TEST_F(PlannerTest, ATurnBeginsWithAnAdOnlyWhereExpensiveOnesMayComeAtAnyTime) {
    BeLateInSession();
    const auto ask = [] { return FindDuePrompt(Transition::StartTurn, InterstitialContext::StartTurn); };
    EXPECT_FALSE(ask());
    SetVariants({{"high_cpm_interstitials", 1}, {"high_cpm_itt_aggressive", 1}});
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    RunUntilIdle();
    ASSERT_TRUE(ask());
    EXPECT_EQ(ask()->EntityTemplateId, KnownETs::HighCpmInterstitialAdEtid);
}

TEST_F(PlannerTest, ModesWithARhythmOfTheirOwnSayWhenAnAdIsDue) {
    const auto dueModes = [] {
        std::vector<std::string> due;
        for (const char* mode : {"solo_mode", "themed_daily", "sky_quest", "back_to_lobby"})
            if (GetModeInterstitial(mode)) due.emplace_back(mode);
        return due;
    };
    EXPECT_EQ(dueModes(), std::vector<std::string>()) << "new players see no interstitials";
    BeLateInSession();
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
        // With this configuration, new players see the banner too.
        ServiceLocator::UniversalGameConfiguration->Init("{}");
        driver.Wait(Seconds(1));
    }
    bool IsThere() {
        RunUntilIdle();
        driver.Wait(Seconds(1));
        return driver.IsShown("MainAdBanner/plate");
    }
    float SceneHeight() const { return ServiceLocator::UI->Canvases().SceneCanvas->Size().y; }
};

TEST_F(PlannerTest, PlayersHaveNoBannerByThemselves) {
    driver.Wait(Seconds(5));
    EXPECT_FALSE(ServiceLocator::UI->MainAdBarVisible());
}

TEST_F(BannerTest, TakesItsRoomAndGivesItBack) {
    ASSERT_TRUE(IsThere());
    const float small = SceneHeight();
    *Record().mutable_ad_free_date() = game::ToTimestamp(GameTime::Now() + std::chrono::seconds(30));
    EXPECT_FALSE(IsThere());
    EXPECT_GT(SceneHeight(), small + 100);
    driver.Wait(Seconds(30));
    EXPECT_TRUE(IsThere()) << "the ad-free time is over";
    EXPECT_EQ(SceneHeight(), small);
}

TEST_F(BannerTest, ComesBackWhenTheLastScreenIsGoneThatKeepsItAway) {
    auto& parent = *ServiceLocator::UI->Canvases().DialogCanvas;
    std::vector<platform::Node*> screens;
    for (const char* name : {"one", "another"}) {
        screens.push_back(&platform::Node::Create(name, &parent));
        screens.back()->Add<SuppressAdBar>();
    }
    EXPECT_FALSE(IsThere());
    platform::Destroy(screens[0]);
    EXPECT_FALSE(IsThere());
    platform::Destroy(screens[1]);
    EXPECT_TRUE(IsThere());
}

} // namespace client
