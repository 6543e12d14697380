#include "app/PlayerPreferencesManager.h"

#include "app/util/Culture.h"
#include "app/util/TempFolder.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"

#include <gtest/gtest.h>

namespace client {

class PlayerPreferencesManagerTest : public testing::Test {
protected:
    ~PlayerPreferencesManagerTest() override { platform::Devices::Use({}); }

    TempFolder folder;
    platform::Devices& devices = platform::Devices::Use({.profile = folder.Path()});
    PlayerPreferencesManager preferences;
};

TEST_F(PlayerPreferencesManagerTest, NewDevicesHaveTheDefaultSettings) {
    EXPECT_EQ(preferences.MusicVolume(), 1);
    EXPECT_EQ(preferences.SoundVolume(), 1);
    EXPECT_TRUE(preferences.HapticsEnabled());
    EXPECT_FALSE(preferences.BatteryConserveEnabled());
    EXPECT_EQ(preferences.Locale(), "en-US");
    EXPECT_TRUE(preferences.IsEnglishPlayer());
    EXPECT_FALSE(preferences.HasLocaleSet());
}

TEST_F(PlayerPreferencesManagerTest, AnotherLanguageChangesTheIcon) {
    preferences.SetLocale("fr-FR");
    EXPECT_TRUE(preferences.HasLocaleSet());
    EXPECT_FALSE(preferences.IsEnglishPlayer());
    preferences.SetLocale("fr-FR");
    const auto calls = devices.bridge.CallsOf("SystemServices.SetAlternateIcon");
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].at("name"), "fr-FR");
    EXPECT_TRUE(PlayerPreferencesManager::SetEngineLocale("es-419"));
    EXPECT_FALSE(PlayerPreferencesManager::SetEngineLocale("nowhere"));
    PlayerPreferencesManager::SetEngineLocale("ru");
    EXPECT_EQ(FormatNumber(12345), "12\u00a0345") << "the game's language applies, not the device's";
    PlayerPreferencesManager::SetEngineLocale("en-US");
    EXPECT_EQ(FormatNumber(12345), "12,345");
}

TEST_F(PlayerPreferencesManagerTest, ChangesReachTheEngineAndTheListeners) {
    struct Listener : platform::Object {
        std::vector<float> received;
    };
    const auto listener = std::make_shared<Listener>();
    preferences.OnMusicVolumeChanged.Add(*listener, [&](float volume) { listener->received.push_back(volume); });
    preferences.SetMusicVolume(.5f);
    preferences.SetSoundVolume(.25f);
    EXPECT_EQ(listener->received, (std::vector{.5f}));

    preferences.SetBatteryConserveEnabled(true);
    EXPECT_EQ(devices.host.TargetFrameRate(), 30);
    preferences.SetHapticsEnabled(false);
    preferences.Save();
    platform::Devices::Use({.profile = folder.Path()});
    EXPECT_TRUE(preferences.BatteryConserveEnabled());
    EXPECT_FALSE(preferences.HapticsEnabled());
    EXPECT_EQ(preferences.SoundVolume(), .25f);
}

} // namespace client
