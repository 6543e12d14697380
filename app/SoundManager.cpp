#include "app/SoundManager.h"

#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "platform/motion/Tween.h"
#include "platform/sound/Sound.h"

namespace client {

namespace {

constexpr platform::Seconds fadeTime{5};
constexpr float musicLevel = .2f; // makes the music about 10 dB quieter than the letter sounds

platform::SystemServices& Device() { return platform::Devices::Get().systemServices; }

void PlayNow(const std::string& clipName) {
    const auto& preferences = ServiceLocator::Preferences;
    platform::Sound::Get().Play(clipName, preferences ? preferences->SoundVolume() : 1);
}

} // namespace

void SoundManager::Init() {
    SyncMusicVolume();
    ServiceLocator::Preferences->OnMusicVolumeChanged.Add(*this, [this](float) { SyncMusicVolume(); });
    Device().muteChanged.Add(*this, [this](bool isMuted) { OnDeviceMuteStateChanged(isMuted); });
}

void SoundManager::TearDown() {
    ServiceLocator::Preferences->OnMusicVolumeChanged.Remove(*this);
    Device().muteChanged.Remove(*this);
}

void SoundManager::SyncMusicVolume() {
    platform::Sound::Get().SetMusicVolume(musicLevel * ServiceLocator::Preferences->MusicVolume());
}

void SoundManager::SwitchBGM(const std::string& songName) { platform::Sound::Get().PlayMusic(songName); }

void SoundManager::FadeBMG() {
    if (ServiceLocator::Preferences->MusicVolume() > 0) platform::Sound::Get().FadeMusic(fadeTime);
}

void SoundManager::Mute() { platform::Sound::Get().SetMuted(true); }
void SoundManager::Unmute() { platform::Sound::Get().SetMuted(false); }

bool SoundManager::IsDeviceMuted() const { return Device().IsMuted(); }

void PlayClip(const std::string& clipName, platform::Seconds delay) {
    logger.Debug("Playing Clip: {}", clipName);
    if (delay > platform::Seconds(0))
        platform::CallAfter(delay, [clipName] { PlayNow(clipName); }, true);
    else
        PlayNow(clipName);
}

void StopSound(const std::string& clipName) { platform::Sound::Get().Stop(clipName); }

} // namespace client
