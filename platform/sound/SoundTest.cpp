#include "platform/sound/Sound.h"
#include "platform/core/Log.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <SDL_mixer.h>

namespace platform {

using namespace std::chrono_literals;

class SoundTest : public testing::Test {
protected:
    SoundTest() { std::filesystem::create_directories(folder / "music"); }
    ~SoundTest() override { std::filesystem::remove_all(folder); }

    void Write(const char* name, std::string_view bytes) { std::ofstream(folder / name, std::ios::binary) << bytes; }
    /// Returns two seconds of silence, long enough to be still playing when checked.
    static std::string Silence() {
        const uint32_t rate = 8000, length = 2 * rate;
        std::string wave = "RIFF....WAVEfmt ";
        const auto add = [&](auto value) { wave.append(reinterpret_cast<const char*>(&value), sizeof value); };
        add(uint32_t(16)), add(uint16_t(1)), add(uint16_t(1)), add(rate), add(rate), add(uint16_t(1)), add(uint16_t(8));
        wave += "data";
        add(length);
        wave.append(length, char(128));
        const uint32_t riffSize = uint32_t(wave.size()) - 8;
        std::memcpy(wave.data() + 4, &riffSize, 4);
        return wave;
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("sounds-{}", getpid());
};

TEST_F(SoundTest, PlaysTheFilesOfItsFolder) {
    Write("Ping.wav", Silence());
    Write("Clock.loop.wav", Silence());
    Write("Broken.ogg", "this is no music");
    const LogRecorder log;
    const auto sound = OpenSound(folder);

    sound->Play("Ping");
    sound->Play("Ping");
    EXPECT_EQ(Mix_Playing(-1), 1) << "a clip does not play twice at the same time";
    MainLoop::Get().Advance(50ms);
    sound->Play("Ping");
    sound->Play("Clock");
    EXPECT_EQ(Mix_Playing(-1), 3);
    sound->Stop("Ping");
    EXPECT_EQ(Mix_Playing(-1), 1);
    sound->SetPaused(true);
    EXPECT_EQ(Mix_Paused(-1), 1);
    sound->SetPaused(false);
    EXPECT_EQ(Mix_Paused(-1), 0);

    sound->Play("NobodyMadeThis");
    EXPECT_EQ(log.Lines().size(), 0u);
    sound->Play("Broken");
    sound->Play("Broken");
    EXPECT_EQ(log.Count("Broken.ogg"), 1);
    EXPECT_EQ(Mix_Playing(-1), 1);
}

TEST_F(SoundTest, NumberedRecordingsFollowEachOther) {
    for (const char* name : {"Right.1.wav", "Right.2.wav", "Right.10.wav"})
        Write(name, "broken, so that the log names it");
    const auto sound = OpenSound(folder);
    const auto next = [&] {
        const LogRecorder log;
        sound->Play("Right");
        return log.Lines().empty() ? "" : log.Lines().front();
    };
    EXPECT_THAT(next(), testing::HasSubstr("Right.1.wav"));
    MainLoop::Get().Advance(3s);
    next();
    EXPECT_THAT(next(), testing::HasSubstr("Right.2.wav")) << "the sequence restarts after a pause";
    EXPECT_THAT(next(), testing::HasSubstr("Right.10.wav"));
}

TEST_F(SoundTest, PlayMusicDoesNotRestartTheCurrentTrack) {
    Write("music/Theme.wav", Silence());
    const auto sound = OpenSound(folder);
    sound->PlayMusic("Theme");
    Mix_SetMusicPosition(1);
    sound->PlayMusic("Theme");
    EXPECT_GE(Mix_GetMusicPosition(nullptr), 1);
}

TEST_F(SoundTest, MusicFadesUntilItsVolumeIsSetAgain) {
    SilentSound sound;
    sound.SetMusicVolume(.5f);
    sound.FadeMusic(5s);
    const auto advance = [](Seconds time) {
        MainLoop::Get().Advance(time);
        AdvanceTweens();
    };
    advance(2500ms);
    EXPECT_FLOAT_EQ(sound.effectiveMusicVolume, .25f);
    advance(3s);
    EXPECT_FLOAT_EQ(sound.effectiveMusicVolume, 0);
    sound.SetMusicVolume(.8f);
    EXPECT_FLOAT_EQ(sound.effectiveMusicVolume, .8f);
    sound.SetMuted(true);
    EXPECT_FLOAT_EQ(sound.effectiveMusicVolume, 0);
}

} // namespace platform
