#pragma once

#include "platform/scene/Signal.h"

#include <string>

namespace client {

/// A few settings that belong to the device rather than to a player: everyone who signs in here shares them.
class PlayerPreferencesManager {
public:
    /// Told the new volume.
    platform::Signal<float> OnMusicVolumeChanged, OnSFXVolumeChanged;

    /// Factors: 1 is full volume.
    float MusicVolume() const;
    void SetMusicVolume(float volume);
    float SoundVolume() const;
    void SetSoundVolume(float volume);

    bool HapticsEnabled() const;
    void SetHapticsEnabled(bool enabled);

    /// The code of the game's language. Setting it also tells the text engine and changes the app's icon.
    std::string Locale() const;
    void SetLocale(const std::string& code);
    bool IsEnglishPlayer() const { return Locale() == "en-US"; }
    /// Whether somebody has chosen a language.
    bool HasLocaleSet() const;

    /// Fewer frames, longer battery.
    bool BatteryConserveEnabled() const;
    void SetBatteryConserveEnabled(bool enabled);

    /// Writes everything to the disk.
    void Save();

    /// Whether the text engine knows the language; if not, it stays with the one it has.
    static bool SetEngineLocale(const std::string& code);
};

/// The code of the player's language; English while nothing says otherwise.
std::string ChosenLocale();

/// How many frames a second the engine aims at.
void SetTargetFrameRate(bool conserve);

} // namespace client
