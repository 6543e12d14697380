#pragma once

#include "platform/core/Time.h"
#include "platform/scene/Signal.h"

#include <string>

namespace client {

/// Plays sounds and music at the volumes that the player has chosen.
class SoundManager : public platform::Object {
public:
    static constexpr const char* BGM_Main = "MainTheme";
    static constexpr const char* BGM_Game = "GameTheme_01";

    /// Follows the preferences and the device's mute switch from now on.
    void Init();
    void TearDown();

    /// The delay is real time. The volume is read when the sound begins.
    void PlayClip(const std::string& clipName, platform::Seconds delay = {});
    /// Every playing instance.
    void StopSound(const std::string& clipName);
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

/// On the game's sound manager; silent before there is one.
void PlayClip(const std::string& clipName, platform::Seconds delay = {});

} // namespace client
