#pragma once

#include "platform/scene/Signal.h"

#include <string>

namespace client {

/// Settings of the device, shared by all accounts that sign in on it.
class PlayerPreferencesManager {
public:
    /// Emitted with the new volume.
    platform::Signal<float> OnMusicVolumeChanged, OnSFXVolumeChanged;

    /// Volumes are factors: 0 is silent, 1 is full volume.
    float MusicVolume() const;
    void SetMusicVolume(float volume);
    float SoundVolume() const;
    void SetSoundVolume(float volume);

    bool HapticsEnabled() const;
    void SetHapticsEnabled(bool enabled);

    /// The locale code of the game's language. Setting it also switches the text engine and the app icon.
    std::string Locale() const;
    void SetLocale(const std::string& code);
    bool IsEnglishPlayer() const { return Locale() == "en-US"; }
    bool HasLocaleSet() const;

    /// Whether the frame rate is halved to save battery.
    bool BatteryConserveEnabled() const;
    void SetBatteryConserveEnabled(bool enabled);

    /// Writes everything to the disk.
    void Save();

    /// Switches the text engine to a language. If the engine does not know the language, returns false and changes
    /// nothing.
    static bool SetEngineLocale(const std::string& code);
};

/// Returns the locale code of the player's language; "en-US" by default.
std::string ChosenLocale();

/// Turns battery saving on or off: if `conserve` is true, halves the device's target frame rate.
void SetTargetFrameRate(bool conserve);

} // namespace client
