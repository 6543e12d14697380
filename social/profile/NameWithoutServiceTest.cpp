// Tests that a name chosen offline is used at once, and is sent when the service is reachable again.
#include "game/GameTest.h"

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
    void ChooseInWardrobe(const char* name) {
        TurnDownAll();
        ShowCosmeticInventoryView("test");
        RunUntilIdle();
        driver.Tap("playerNameInput");
        driver.Find("playerNameInput")->Get<platform::TextField>()->SetText(name);
        platform::Input::Get().PressKey(platform::Key::Enter);
        RunUntilIdle();
    }
    static std::string MyName() { return ServiceLocator::Social->Me().ScreenNameWithoutSuffix(); }
    /// Restarts the game and returns the name that it loads from the service.
    std::string NameAtService() {
        Start();
        EXPECT_FALSE(ServiceLocator::Social->IsOffline());
        return MyName();
    }
};

TEST_F(NameWithoutServiceTest, ANewcomersNameReachesTheOthers) {
    SetApiHost("");
    Start();
    EXPECT_FALSE(driver.IsShown("playerNameContainer"));
    ChooseInWardrobe("Al");
    EXPECT_EQ(Read("AlertDialog/BodyText"), Loc::alize("screen_name_too_short"));
    ChooseInWardrobe("Ann");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen());
    ChooseInWardrobe("Nora B");
    Start(); // restarts as if the program had been killed
    EXPECT_EQ(Read("NameText"), "Nora B");

    SetApiHost(host.Address());
    EXPECT_EQ(NameAtService(), "Nora B");
    EXPECT_FALSE(AccountCreationFlow::IsSetupDue()) << "the name is already set";
    EXPECT_NE(ServiceLocator::Social->Me().AvatarUrl, "Avatar:Anon");
    EXPECT_EQ(GetLastName(), "Nora B");
    const game::TestHook somebodyElse(GameState::GameAccountId, GameState::GameAccountId + 1);
    EXPECT_EQ(GetLastName(), "") << "another player on this device has a separate name";
    const auto ended = [] { return platform::Devices::Get().bridge.CallsOf("MessageHub.Unsubscribe").size(); };
    const std::size_t before = ended();
    PlayerProfile next = ServiceLocator::Social->Me();
    ++next.PlayerId;
    SaveLastProfile(next);
    EXPECT_EQ(ended(), before + 1) << "a change of player ends the subscription to messages";
}

TEST_F(NameWithoutServiceTest, ANameOfSomebodyElseIsAskedForAgain) {
    Start();
    ChooseInWardrobe("Nora");
    engine.reset();
    const TempFolder phone;
    platform::Devices::Use({phone.Path()});
    Start();
    ChooseInWardrobe("Robin");

    host.FailAfter(0, 503);
    Start();
    EXPECT_EQ(Read("NameText"), "Robin");
    ChooseInWardrobe("Nora");
    host.Recover();
    EXPECT_EQ(NameAtService(), "Robin");
    EXPECT_EQ(Read("EditPlayerProfileDialog/ErrorText"), Loc::alize("screen_name_taken"));
    EXPECT_EQ(driver.Find("EditPlayerProfileDialog/InputText")->Get<platform::TextField>()->GetText(), "Nora");
    driver.Find("EditPlayerProfileDialog/InputText")->Get<platform::TextField>()->SetText("Nora R");
    Tap("save");
    EXPECT_EQ(NameAtService(), "Nora R");
    EXPECT_FALSE(ServiceLocator::UI->IsDialogOpen()) << "no second prompt after the new name is accepted";
}

TEST_F(NameWithoutServiceTest, ALineThatFailsForAMomentCostsNoName) {
    Start();
    host.Fail("Social/UpdateScreenName", 8);
    ChooseInWardrobe("Nora");
    EXPECT_EQ(MyName(), "Nora");
    EXPECT_EQ(NameAtService(), "Nora");
}

} // namespace client
