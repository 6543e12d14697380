#include "app/SoundManager.h"
#include "app/HapticsManager.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/scene/Engine.h"
#include "platform/sound/Sound.h"

#include <gtest/gtest.h>

namespace client {

using namespace std::chrono_literals;

class SoundManagerTest : public testing::Test {
protected:
    SoundManagerTest() {
        platform::Sound::Use(std::unique_ptr<platform::Sound>(sound));
        ServiceLocator::Preferences = std::make_shared<PlayerPreferencesManager>();
        manager->Init();
    }
    ~SoundManagerTest() override {
        manager->TearDown();
        platform::Sound::Use(nullptr);
        platform::Devices::Use({});
    }

    void Advance(platform::Seconds time) {
        for (platform::Seconds passed{}; passed < time; passed += 50ms) engine.Step(50ms);
    }

    platform::Devices& devices = platform::Devices::Use({});
    platform::Engine engine;
    platform::SilentSound* sound = new platform::SilentSound;
    std::shared_ptr<SoundManager> manager = std::make_shared<SoundManager>();
};

TEST_F(SoundManagerTest, DelayedClipsUseTheVolumeAtTheirStart) {
    PlayClip("LetterSnap");
    PlayClip("GiftWoosh", 500ms);
    ServiceLocator::Preferences->SetSoundVolume(.25f);
    Advance(400ms);
    ASSERT_EQ(sound->played.size(), 1u);
    EXPECT_EQ(sound->played[0].volume, 1);
    Advance(200ms);
    ASSERT_EQ(sound->played.size(), 2u);
    EXPECT_EQ(sound->played[1].volume, .25f);
}

TEST_F(SoundManagerTest, MusicFollowsThePreference) {
    ServiceLocator::Preferences->SetMusicVolume(.5f);
    EXPECT_EQ(sound->effectiveMusicVolume, .1f);
    manager->FadeBMG();
    Advance(6s);
    EXPECT_EQ(sound->effectiveMusicVolume, 0);
    manager->SwitchBGM(SoundManager::BGM_Game);
    EXPECT_EQ(sound->effectiveMusicVolume, .1f);
}

TEST_F(SoundManagerTest, ReportsTheMuteSwitch) {
    std::vector<bool> states;
    manager->OnDeviceMuteStateChanged.Add(*manager, [&](bool isMuted) { states.push_back(isMuted); });
    devices.systemServices.TurnMuteSwitch(true);
    EXPECT_TRUE(manager->IsDeviceMuted());
    devices.systemServices.TurnMuteSwitch(false);
    EXPECT_EQ(states, (std::vector{true, false}));
}

TEST_F(SoundManagerTest, HapticsCanBeSwitchedOff) {
    PlayExpression(HapticsExpression::ImpactHeavy);
    ServiceLocator::Preferences->SetHapticsEnabled(false);
    PlayExpression(HapticsExpression::ImpactHeavy);
    const auto calls = devices.bridge.CallsOf("SystemServices.Haptics");
    ASSERT_EQ(calls.size(), 1u);
    EXPECT_EQ(calls[0].at("feedback"), "HeavyImpact");
}

} // namespace client
