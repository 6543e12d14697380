// Tests that a name chosen offline is used at once, and is sent when the service is reachable again.
#include "game/GameTest.h"

#include "app/logging/LogSources.h"
#include "cosmetics/CosmeticPrompts.h"
#include "platform/devices/DeviceBridge.h"
#include "platform/devices/Devices.h"
#include "platform/input/Input.h"
#include "platform/widgets/TextField.h"
#include "services/social/LastProfile.h"
#include "services/social/SocialManager.h"
#include "services/TestService.h"
#include "social/account/AccountCreationFlow.h"
#include "state/TestHook.h"
#include "ui/Loc.h"

namespace client {

class NameWithoutServiceTest : protected TestService, public GameTest {
protected:
    void EnterNameInWardrobe(const char* name) {
        CloseOpenDialogs();
        ShowCosmeticInventoryView("test");
        RunUntilIdle();
        driver.Tap("playerNameInput");
        driver.Find("playerNameInput")->Get<platform::TextField>()->SetText(name);
        platform::Input::Get().PressKey(platform::Key::Enter);
        RunUntilIdle();
    }
    static std::string MyName() { return ServiceLocator::Social->Me().ScreenNameWithoutSuffix(); }
    /// Restarts the game and returns the name that it loads from the service.
    std::string RestartAndGetName() {
        Start();
        EXPECT_FALSE(ServiceLocator::Social->IsOffline());
        return MyName();
    }
};

TEST_F(NameWithoutServiceTest, ANameChosenOfflineIsSentToTheServiceLater) {
    SetApiHost("");
    Start();
    EXPECT_FALSE(driver.IsShown("playerNameContainer"));
    EnterNameInWardrobe("Al");
    EXPECT_EQ(Read("AlertDialog/BodyText"), Loc::alize("screen_name_too_short"));
    EnterNameInWardrobe("Ann");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    EnterNameInWardrobe("Nora B");
    Start(); // restarts as if the program had been killed
    EXPECT_EQ(Read("NameText"), "Nora B");

    SetApiHost(host.Address());
    EXPECT_EQ(RestartAndGetName(), "Nora B");
    EXPECT_FALSE(AccountCreationFlow::IsSetupDue()) << "the name is already set";
    EXPECT_NE(ServiceLocator::Social->Me().AvatarUrl, "Avatar:Anon");
    EXPECT_EQ(GetLastName(), "Nora B");
    const game::TestHook otherAccount(GameState::GameAccountId, GameState::GameAccountId + 1);
    EXPECT_EQ(GetLastName(), "") << "another player on this device has a separate name";
    const auto countUnsubscribes = [] {
        return platform::Devices::Get().bridge.CallsOf("MessageHub.Unsubscribe").size();
    };
    const std::size_t previousCount = countUnsubscribes();
    PlayerProfile nextPlayer = ServiceLocator::Social->Me();
    ++nextPlayer.PlayerId;
    SaveLastProfile(nextPlayer);
    EXPECT_EQ(countUnsubscribes(), previousCount + 1) << "a change of player ends the subscription to messages";
}

TEST_F(NameWithoutServiceTest, ANameThatIsTakenMustBeChosenAgain) {
    Start();
    EnterNameInWardrobe("Nora");
    engine.reset();
    const TempFolder phone;
    platform::Devices::Use({phone.Path()});
    Start();
    EnterNameInWardrobe("Robin");

    host.FailAfter(0, 503);
    Start();
    EXPECT_EQ(Read("NameText"), "Robin");
    EnterNameInWardrobe("Nora");
    host.Recover();
    EXPECT_EQ(RestartAndGetName(), "Robin");
    EXPECT_EQ(Read("EditPlayerProfileDialog/ErrorText"), Loc::alize("screen_name_taken"));
    EXPECT_EQ(driver.Find("EditPlayerProfileDialog/InputText")->Get<platform::TextField>()->GetText(), "Nora");
    driver.Find("EditPlayerProfileDialog/InputText")->Get<platform::TextField>()->SetText("Nora R");
    Tap("save");
    EXPECT_EQ(RestartAndGetName(), "Nora R");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "no second prompt after the new name is accepted";
}

TEST_F(NameWithoutServiceTest, ANameSurvivesFailedRequests) {
    Start();
    host.Fail("Social/UpdateScreenName", 8);
    EnterNameInWardrobe("Nora");
    EXPECT_EQ(MyName(), "Nora");
    EXPECT_EQ(RestartAndGetName(), "Nora");
    EXPECT_TRUE(LogSources::Get().screenName().starts_with("Nora")) << "mails to support name the player";
}

TEST_F(NameWithoutServiceTest, ALaterNameReplacesOneThatWasNotSent) {
    Start();
    host.Fail("Social/UpdateScreenName", 1000);
    EnterNameInWardrobe("Nora");
    host.Fail("Social/UpdateScreenName", 0);
    EnterNameInWardrobe("Robin");
    EXPECT_EQ(MyName(), "Robin");
    EXPECT_EQ(RestartAndGetName(), "Robin");
}

} // namespace client
