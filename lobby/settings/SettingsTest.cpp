#include "app/net/ServiceClient.h"
#include "app/PlayerPreferencesManager.h"
#include "game/GameTest.h"
#include "lobby/help/FaqDialog.h"
#include "lobby/settings/SettingsDialog.h"
#include "platform/devices/ConsentGate.h"
#include "platform/devices/Devices.h"
#include "services/reporting/Reporting.h"
#include "services/social/PushNotificationManager.h"
#include "services/social/SocialManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/localization/LocaleDialog.h"

namespace client {

class SettingsTest : public RunningGameTest {
protected:
    SettingsTest() { Tap("SettingsButton"); }
    template <class Dialog> static bool IsOpen() { return ServiceLocator::UI->IsDialogOpen<Dialog>(); }
};

TEST_F(SettingsTest, SavesSwitches) {
    auto& preferences = *ServiceLocator::Preferences;
    preferences.SetSoundVolume(.4f);
    Tap("settings_sound");
    EXPECT_EQ(preferences.SoundVolume(), 0);
    Tap("settings_sound");
    EXPECT_EQ(preferences.SoundVolume(), .4f) << "the previous volume is restored";
    Tap("settings_battery");
    EXPECT_TRUE(IsOpen<AlertDialog>()) << "the first tap shows an explanation";
    Tap("AlertDialog/ButtonText");
    Tap("settings_battery");
    EXPECT_FALSE(IsOpen<AlertDialog>());
    Tap("settings_haptics");
    driver.Back();
    RunUntilIdle();
    Start();
    EXPECT_FALSE(ServiceLocator::Preferences->HapticsEnabled());

    auto& cosmeticState = *GameState::Player->record.mutable_cosmetic_state();
    cosmeticState.set_tile_style_etid(game::KnownETs::TileStyleIntroFirstOption);
    Tap("SettingsButton");
    for (const bool areHidden : {true, false}) {
        Tap("settings_tile_styles");
        EXPECT_EQ(cosmeticState.placed_tile_styles_hidden(), areHidden);
    }
}

TEST_F(SettingsTest, OpenLanguageAndConsentDialogs) {
    Tap("settings_language");
    EXPECT_TRUE(IsOpen<LocaleDialog>());
    CloseOpenDialogs();
    auto& bridge = platform::Devices::Get().bridge;
    bridge.Script("ConsentGate.IsRequired", {.answer = true});
    Tap("SettingsButton");
    Tap("settings_privacy");
    EXPECT_EQ(bridge.CallsOf("ConsentGate.ShowOptions").size(), 1u);
    SimulateConsentForms();
    for (const bool agrees : {false, true}) {
        Tap("SettingsButton");
        Tap("settings_privacy");
        Tap(agrees ? "ConfirmDialog/GreenButton" : "ConfirmDialog/GreyButton");
        EXPECT_EQ(platform::Devices::Get().consent.CanRequestAds(), agrees);
    }
    bridge.Script("MessageHub.AskPermission", {.answer = false});
    auto& pushNotifications = *ServiceLocator::Social->PushNotifs;
    WrapErrors(pushNotifications.PromptForPermissions());
    RunUntilIdle();
    EXPECT_EQ(pushNotifications.GetPermissionAnswer(), false);
}

TEST_F(SettingsTest, ShowPrivacyPolicyOnlyWithService) {
    EXPECT_FALSE(driver.IsShown("settings_privacy_policy"));
    driver.Back();
    RunUntilIdle();
    SetApiHost("0.0.0.0:9"); // simulates a service that does not answer
    Tap("SettingsButton");
    driver.Drag("settings_rules", "settings_sound");
    driver.Drag("settings_help", "settings_sound");
    RunUntilIdle();
    Tap("settings_privacy_policy");
    SetApiHost("");
    const auto opened = platform::Devices::Get().bridge.CallsOf("SystemServices.OpenUrl");
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_TRUE(boost::json::serialize(opened[0]).contains("https://0.0.0.0:9/privacy-policy"));
}

TEST_F(SettingsTest, HelpNavigatesPagesAndReturnsToSettings) {
    driver.Drag("settings_rules", "settings_sound");
    RunUntilIdle();
    const auto helpRowPosition = [this] { return driver.Find("settings_help")->WorldPosition(); };
    const auto positionBefore = helpRowPosition();
    Tap("settings_help");
    ASSERT_TRUE(IsOpen<FaqDialog>());
    EXPECT_FALSE(IsOpen<SettingsDialog>());
    Tap("FaqDialog/listItemTemplate[0]");
    const std::string list = Read("FaqDialog/backLabel");
    Tap("FaqDialog/listItemTemplate[1]");
    EXPECT_NE(Read("FaqDialog/backLabel"), list);
    Tap("FaqDialog/yes");
    EXPECT_TRUE(driver.IsShown("FaqDialog/helpfulAnsweredContainer"));
    Tap("FaqDialog/RoundButton");
    EXPECT_EQ(Read("FaqDialog/backLabel"), list);
    Tap("FaqDialog/RoundButton");
    Tap("FaqDialog/listItemTemplate[2]");
    Tap("FaqDialog/listItemTemplate[0]"); // opens the help text about missing purchases
    Tap("FaqDialog/buttonLabel");
    const auto countMails = [] { return platform::Devices::Get().bridge.CallsOf("SystemServices.ComposeMail").size(); };
    EXPECT_EQ(countMails(), 1u);
    driver.Back();
    RunUntilIdle();
    EXPECT_TRUE(IsOpen<SettingsDialog>());
    EXPECT_EQ(helpRowPosition(), positionBefore);
    Tap("settings_contact");
    EXPECT_EQ(countMails(), 2u);
}

} // namespace client
