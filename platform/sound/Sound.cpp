#include "platform/sound/Sound.h"

namespace platform {

namespace {
std::unique_ptr<Sound>& Current() {
    static auto* current = new std::unique_ptr<Sound>(std::make_unique<SilentSound>());
    return *current;
}
} // namespace

Sound& Sound::Get() { return *Current(); }
void Sound::Use(std::unique_ptr<Sound> sound) {
    Current() = sound ? std::move(sound) : std::make_unique<SilentSound>();
}

Sound::~Sound() { fade.Stop(); }

void Sound::SetMusicVolume(float volume) {
    musicVolume = std::clamp(volume, 0.f, 1.f);
    EndFade();
}

void Sound::FadeMusic(Seconds time) {
    fade.Stop();
    auto motion = std::make_unique<ValueMotion<float, std::function<float()>, std::function<void(float)>>>(
        [this] { return fadeVolume; },
        [this](float volume) {
            fadeVolume = volume;
            Apply();
        },
        0.f);
    fade = Tween(nullptr, std::move(motion), {.length = time, .ease = Ease::Linear, .onRealTime = true});
}

void Sound::EndFade() {
    fade.Stop();
    fadeVolume = 1;
    Apply();
}

void Sound::SetMuted(bool value) {
    muted = value;
    Apply();
}

void SilentSound::Play(const std::string& clip, float volume) { played.push_back({clip, volume}); }
void SilentSound::Stop(const std::string& clip) { stopped.push_back(clip); }
void SilentSound::PlayMusic(const std::string& name) {
    track = name;
    EndFade();
}

} // namespace platform
