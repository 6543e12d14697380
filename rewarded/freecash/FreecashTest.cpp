#include "rewarded/freecash/Freecash.h"

#include "app/Environment.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "content/TestTemplates.h"
#include "game/GameTest.h"
#include "platform/devices/Devices.h"
#include "simulation/TestSimulation.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/RemoteConfigurationManager.h"
#include "state/Resources.h"
#include "state/Tuning.h"
#include "ui/places/HomeEntries.h"

#include <gmock/gmock.h>

namespace client {

using namespace std::chrono_literals;

class FreecashTest : public testing::Test {
protected:
    FreecashTest() {
        platform::Devices::Use({});
        const auto templates = std::make_shared<TestTemplates>();
        templates->Add(KnownETs::Coins, "e_coins", R"({"resource": {"storage": 1, "maxValue": 1000}})");
        templates->Add(KnownETs::GlobalTuningEtid, "e_tuning", R"({"globalTuning": {
            "freecashSignUpDialogReward": {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 5},
            "freecashSignUpShopReward": {"grantType": "ResourceGrant", "grantSubjectId": 29179, "grantAmount": 80}}})");
        GameState::Player = std::make_shared<game::LivePlayer>(templates);
        GameState::Player->record.set_id(42);
        const auto simulation = std::make_shared<TestSimulation>();
        game::AddFlagCommands(simulation->commands);
        game::AddFreecashCommands(simulation->commands);
        ServiceLocator::SimulationManager = simulation;
        ServiceLocator::Time = std::make_shared<TimeManager>();
        ServiceLocator::RemoteConfiguration = std::make_shared<RemoteConfigurationManager>();
        ServiceLocator::RemoteConfiguration->OverrideValue("freecash_link", "https://offers.example/?from=us");
        Environment::Current = std::make_shared<Environment>();
    }
    ~FreecashTest() override {
        platform::MainLoop::Get().CancelAllWaits();
        Environment::Current.reset();
    }

    static int Coins() { return game::GetCoins(*GameState::Player, GameTime::Now()); }
    static void SignUp(std::string source) {
        const auto flow = FreecashSignUpFlow(std::move(source));
        platform::MainLoop::Get().RunReady();
        platform::MainLoop::Get().Advance(2.1s);
        platform::MainLoop::Get().RunTimers();
        platform::MainLoop::Get().RunReady();
        EXPECT_TRUE(flow.IsReady());
    }
};

TEST_F(FreecashTest, RewardIsGrantedOnceAfterTheSignUp) {
    EXPECT_FALSE(FreecashCheck().Result());
    SignUp("tile");
    EXPECT_EQ(Coins(), 5);
    EXPECT_FALSE(FreecashCheck().Result());
    EXPECT_EQ(Coins(), 5);
    SignUp("shop");
    EXPECT_EQ(Coins(), 85);

    const auto opened = platform::Devices::Get().bridge.CallsOf("SystemServices.OpenUrl");
    ASSERT_EQ(opened.size(), 2u);
    EXPECT_THAT(boost::json::serialize(opened[0]),
                testing::HasSubstr("https://offers.example/?from=us&utm_campaign=&click_id=47:42&sub1=&sub2=tile"
                                   "&sub3=nonincent&account_id=47:42&gaid="));
}

class FreecashAtHomeTest : public RunningGameTest {};

TEST_F(FreecashAtHomeTest, HomeReminderOpensThePartnersPageUntilRewarded) {
    UnlockByTurns(60);
    EXPECT_FALSE(HomeEntries::Get().FindVisible(HomeReminder::Partner)) << "there is no partner";
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"freecash", 1}})));
    RunUntilIdle();
    ASSERT_TRUE(HomeEntries::Get().FindVisible(HomeReminder::Partner));
    ServiceLocator::UI->AddHUDElement("UI/Lobby/FreecashLobbyPill");
    const int before = CoinsHeld();
    Tap("FreecashLobbyPill/button");
    driver.Tap("FreecashSignUpDialog/signUp");
    const auto wasPageOpened = [] {
        return !platform::Devices::Get().bridge.CallsOf("SystemServices.OpenUrl").empty();
    };
    for (int frame = 0; frame < 100 && !wasPageOpened(); ++frame) engine->Step();
    EXPECT_TRUE(wasPageOpened());
    Start(); // simulates that the system closed the game while the browser was open
    EXPECT_EQ(CoinsHeld(), before + game::Tuning(*GameState::Player).freecash_sign_up_dialog_reward().grant_amount());
    EXPECT_FALSE(HomeEntries::Get().FindVisible(HomeReminder::Partner));
}

} // namespace client
