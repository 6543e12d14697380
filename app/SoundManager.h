#pragma once

#include "platform/core/Time.h"
#include "platform/scene/Signal.h"

#include <string>

namespace client {

/// Plays a sound at the volume that the player has chosen by the time it begins. The delay is real time.
void PlayClip(const std::string& clipName, platform::Seconds delay = {});
/// Every playing instance.
void StopSound(const std::string& clipName);

/// Keeps the music at the volume that the player has chosen, and knows whether the device is muted.
class SoundManager : public platform::Object {
public:
    static constexpr const char* BGM_Main = "MainTheme";
    static constexpr const char* BGM_Game = "GameTheme_01";

    /// Follows the preferences and the device's mute switch from now on.
    void Init();
    void TearDown();

    void SwitchBGM(const std::string& songName);
    /// Lets the music die away.
    void FadeBMG();
    /// Everything, while something else makes the sounds.
    void Mute();
    void Unmute();

    bool IsDeviceMuted() const;
    platform::Signal<bool> OnDeviceMuteStateChanged;

private:
    void SyncMusicVolume();
};

} // namespace client
