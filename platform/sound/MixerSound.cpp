#include "platform/core/Log.h"
#include "platform/core/MainLoop.h"
#include "platform/sound/Sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

namespace platform {

namespace {

const Log soundLog("platform.Sound");

template <auto Free> struct Deleter {
    void operator()(auto* sound) const { Free(sound); }
};

/// A sound file, which is read when it is first played.
template <class Loaded> struct LazySound {
    std::filesystem::path file;
    bool repeats = false, isRead = false;
    Loaded sound;

    template <class Load> auto* Read(Load load) {
        if (!std::exchange(isRead, true)) {
            sound.reset(load(file.c_str()));
            if (!sound) soundLog.Error("Can't play the sound file {}: {}", file.string(), Mix_GetError());
        }
        return sound.get();
    }
};
struct Chunk : LazySound<std::unique_ptr<Mix_Chunk, Deleter<Mix_FreeChunk>>> {
    Seconds playableAt{0}; ///< earliest time of the next playback; playing it twice at once would only be louder
};
using Track = LazySound<std::unique_ptr<Mix_Music, Deleter<Mix_FreeMusic>>>;

/// A sound with one or more recordings, called takes. Each call plays the next take, and repeats the last one. After a
/// pause of more than two seconds, the first take is played again.
struct Clip {
    std::map<int, Chunk> takes; // by the number in the file name; 0 if it has none
    std::map<int, Chunk>::iterator next;
    Seconds lastPlayed{-1};

    Chunk& NextTake() {
        constexpr Seconds resetAfter{2};
        const Seconds now = MainLoop::Get().RealTime();
        if (takes.size() == 1 || lastPlayed < Seconds(0) || now - lastPlayed > resetAfter) next = takes.begin();
        lastPlayed = now;
        Chunk& take = next->second;
        if (std::next(next) != takes.end()) ++next;
        return take;
    }
};

template <class Add> void ForEachFile(const std::filesystem::path& folder, Add add) {
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(folder, missing))
        if (entry.is_regular_file()) add(entry.path(), entry.path().stem());
}

std::map<std::string, Clip> ClipsIn(const std::filesystem::path& folder) {
    std::map<std::string, Clip> clips;
    ForEachFile(folder, [&](const std::filesystem::path& file, const std::filesystem::path& name) {
        const std::string suffix = name.extension();
        const int number = std::atoi(suffix.c_str() + !suffix.empty());
        const bool repeats = suffix == ".loop";
        clips[(repeats || number > 0 ? name.stem() : name).string()].takes[number] = Chunk{{file, repeats}};
    });
    return clips;
}

std::map<std::string, Track> TracksIn(const std::filesystem::path& folder) {
    std::map<std::string, Track> tracks;
    ForEachFile(folder, [&](const auto& file, const auto& name) { tracks[name.string()] = Track{file}; });
    return tracks;
}

class MixerSound : public Sound {
public:
    explicit MixerSound(const std::filesystem::path& folder)
        : clips(ClipsIn(folder)), tracks(TracksIn(folder / "music")) {
        Mix_AllocateChannels(32);
    }

    ~MixerSound() override {
        Mix_HaltChannel(-1);
        Mix_HaltMusic();
        clips.clear();
        tracks.clear();
        Mix_CloseAudio();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    void Play(const std::string& name, float volume) override {
        const auto found = clips.find(name);
        if (found == clips.end()) return;
        Chunk& take = found->second.NextTake();
        auto* chunk = take.Read([](const char* file) { return Mix_LoadWAV(file); });
        const Seconds now = MainLoop::Get().RealTime();
        if (!chunk || now < take.playableAt) return;
        take.playableAt = now + Seconds(.03);
        const int channel = Mix_PlayChannel(-1, chunk, take.repeats ? -1 : 0);
        if (channel >= 0) Mix_Volume(channel, ToMixer(volume));
    }

    void Stop(const std::string& name) override {
        const auto found = clips.find(name);
        if (found == clips.end()) return;
        for (auto& [number, take] : found->second.takes) {
            take.playableAt = {};
            for (int channel = 0; take.sound && channel < Mix_AllocateChannels(-1); ++channel)
                if (Mix_Playing(channel) && Mix_GetChunk(channel) == take.sound.get()) Mix_HaltChannel(channel);
        }
    }

    void PlayMusic(const std::string& name) override {
        const auto found = tracks.find(name);
        if (found == tracks.end()) return;
        auto* music = found->second.Read([](const char* file) { return Mix_LoadMUS(file); });
        if (!music) return;
        EndFade();
        // Fades in, since the recordings start abruptly.
        if (std::exchange(currentMusic, music) != music) Mix_FadeInMusic(music, -1, 300);
    }

    void SetPaused(bool paused) override {
        (paused ? Mix_Pause : Mix_Resume)(-1);
        (paused ? Mix_PauseMusic : Mix_ResumeMusic)();
    }

protected:
    void ApplyVolumes(float music, bool muted) override {
        Mix_VolumeMusic(muted ? 0 : ToMixer(music));
        Mix_MasterVolume(muted ? 0 : MIX_MAX_VOLUME);
    }

private:
    static int ToMixer(float volume) { return int(std::lround(std::clamp(volume, 0.f, 1.f) * MIX_MAX_VOLUME)); }

    std::map<std::string, Clip> clips;
    std::map<std::string, Track> tracks;
    const Mix_Music* currentMusic = nullptr;
};

} // namespace

std::unique_ptr<Sound> OpenSound(const std::filesystem::path& folder) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        if (Mix_OpenAudio(44100, MIX_DEFAULT_FORMAT, 2, 1024) == 0) return std::make_unique<MixerSound>(folder);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    soundLog.Warn("No sound device: {}", SDL_GetError());
    return std::make_unique<SilentSound>();
}

} // namespace platform
