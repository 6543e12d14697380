#pragma once

#include "platform/core/Time.h"
#include "platform/scene/Signal.h"

#include <string>

namespace client {

/// Plays a sound at the player's volume, which is read when the sound begins. The delay is in real time.
void PlayClip(const std::string& clipName, platform::Seconds delay = {});
/// Stops the sound, even if it is playing several times at once.
void StopSound(const std::string& clipName);

/// Plays the background music at the player's volume, and reports whether the device is muted.
class SoundManager : public platform::Object {
public:
    static constexpr const char* BGM_Main = "MainTheme";
    static constexpr const char* BGM_Game = "GameTheme_01";

    /// Subscribes to the volume setting and the device's mute switch.
    void Init();
    void TearDown();

    void SwitchBGM(const std::string& songName);
    /// Fades the background music out.
    void FadeBMG();
    /// Mutes all sound, for example during an ad.
    void Mute();
    void Unmute();

    bool IsDeviceMuted() const;
    platform::Signal<bool> OnDeviceMuteStateChanged;

private:
    void SyncMusicVolume();
};

} // namespace client
