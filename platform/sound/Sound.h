#pragma once

#include "platform/motion/Tween.h"

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace platform {

/// Sound effects and music by name. An unknown name is silent. Volumes run from 0 to 1.
class Sound {
public:
    /// Returns the current sound output. It is silent until Use() sets another one.
    static Sound& Get();
    static void Use(std::unique_ptr<Sound> sound);

    virtual ~Sound();

    virtual void Play(const std::string& clip, float volume = 1) = 0;
    /// Stops every playing instance of the clip.
    virtual void Stop(const std::string& clip) = 0;
    /// Plays the track in a loop until another one replaces it. Does not restart the track that is already playing.
    virtual void PlayMusic(const std::string& track) = 0;

    /// Pauses or resumes all sounds and the music, as when the app goes to the background and returns.
    virtual void SetPaused(bool paused) = 0;

    void SetMusicVolume(float volume);
    /// Fades the music to silence. It stays silent until SetMusicVolume or PlayMusic is called.
    void FadeMusic(Seconds time);
    /// Mutes or unmutes all sounds and the music. The volumes are kept.
    void SetMuted(bool muted);
    bool IsMuted() const { return muted; }

protected:
    /// Sets the volumes of the device. `music` is the volume of the music. It takes a running fade into account, but
    /// not `muted`.
    virtual void ApplyVolumes(float music, bool muted) = 0;
    void EndFade();

private:
    void Apply() { ApplyVolumes(musicVolume * fadeVolume, muted); }

    float musicVolume = 1, fadeVolume = 1;
    bool muted = false;
    Tween fade;
};

/// Plays nothing, but records the calls.
class SilentSound : public Sound {
public:
    void Play(const std::string& clip, float volume = 1) override;
    void Stop(const std::string& clip) override;
    void PlayMusic(const std::string& track) override;
    void SetPaused(bool paused) override { isPaused = paused; }

    struct PlayedClip {
        std::string clip;
        float volume;
    };
    std::vector<PlayedClip> played;
    std::vector<std::string> stopped;
    std::string track;
    bool isPaused = false;
    float effectiveMusicVolume = 1;

protected:
    void ApplyVolumes(float volume, bool muted) override { effectiveMusicVolume = muted ? 0 : volume; }
};

/// Opens the sound device for the clips in `folder`. If there is no device, the returned object is silent. The name of
/// a file says how its clip plays. `Clock.loop.ogg` repeats. `Right.1.ogg` and `Right.2.ogg` are takes of one clip: the
/// first call plays take 1, and calls soon after it play the next takes.
std::unique_ptr<Sound> OpenSound(const std::filesystem::path& folder);

} // namespace platform
