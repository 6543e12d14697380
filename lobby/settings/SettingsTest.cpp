#include "app/PlayerPreferencesManager.h"
#include "game/GameTest.h"
#include "lobby/help/FaqDialog.h"
#include "lobby/settings/SettingsDialog.h"
#include "ui/dialogs/AlertDialog.h"

namespace client {

class SettingsTest : public RunningGameTest {
protected:
    SettingsTest() { Touch("SettingsButton"); }
    void Touch(std::string_view name) {
        driver.Tap(name);
        ComeToRest();
    }
    template <class Dialog> static bool IsOpen() { return ServiceLocator::UI->IsDialogOpen<Dialog>(); }
};

TEST_F(SettingsTest, SwitchesAreKept) {
    auto& kept = *ServiceLocator::Preferences;
    kept.SetSoundVolume(.4f);
    Touch("settings_sound");
    EXPECT_EQ(kept.SoundVolume(), 0);
    Touch("settings_sound");
    EXPECT_EQ(kept.SoundVolume(), .4f) << "as loud as before";
    Touch("settings_battery");
    EXPECT_TRUE(IsOpen<AlertDialog>()) << "explains itself once";
    Touch("AlertDialog/ButtonText");
    Touch("settings_battery");
    EXPECT_FALSE(IsOpen<AlertDialog>());
    Touch("settings_haptics");
    driver.Back();
    ComeToRest();
    Start();
    EXPECT_FALSE(ServiceLocator::Preferences->HapticsEnabled());
}

TEST_F(SettingsTest, HelpLeadsThroughItsPagesAndBackToTheSettings) {
    Touch("settings_help");
    ASSERT_TRUE(IsOpen<FaqDialog>());
    EXPECT_FALSE(IsOpen<SettingsDialog>());
    Touch("FaqDialog/listItemTemplate[0]");
    const std::string list = Read("FaqDialog/backLabel");
    Touch("FaqDialog/listItemTemplate[1]");
    EXPECT_NE(Read("FaqDialog/backLabel"), list);
    Touch("FaqDialog/yes");
    EXPECT_TRUE(driver.IsShown("FaqDialog/helpfulAnsweredContainer"));
    Touch("FaqDialog/RoundButton");
    EXPECT_EQ(Read("FaqDialog/backLabel"), list);
    driver.Back();
    ComeToRest();
    EXPECT_TRUE(IsOpen<SettingsDialog>());
}

} // namespace client
