#include "app/PlayerPreferencesManager.h"

#include "app/AppIconManager.h"
#include "app/ServiceLocator.h"
#include "app/util/FormatLanguage.h"
#include "platform/core/Log.h"
#include "platform/devices/DeviceHost.h"
#include "platform/devices/Devices.h"
#include "platform/draw/TextLayout.h"

#include <unicode/locid.h>

namespace client {

namespace {

constexpr float DefaultMusicVolume = 1;
constexpr float DefaultSFXVolume = 1;
constexpr bool DefaultHapticsState = true;

platform::Preferences& DevicePreferences() { return platform::Devices::Get().store.preferences; }

} // namespace

float PlayerPreferencesManager::MusicVolume() const {
    return DevicePreferences().GetFloat("MusicVolume", DefaultMusicVolume);
}
void PlayerPreferencesManager::SetMusicVolume(float volume) {
    DevicePreferences().SetFloat("MusicVolume", volume);
    OnMusicVolumeChanged(volume);
}

float PlayerPreferencesManager::SoundVolume() const {
    return DevicePreferences().GetFloat("SoundVolume", DefaultSFXVolume);
}
void PlayerPreferencesManager::SetSoundVolume(float volume) {
    DevicePreferences().SetFloat("SoundVolume", volume);
    OnSFXVolumeChanged(volume);
}

bool PlayerPreferencesManager::HapticsEnabled() const {
    return DevicePreferences().GetInt("Haptics", DefaultHapticsState) > 0;
}
void PlayerPreferencesManager::SetHapticsEnabled(bool enabled) { DevicePreferences().SetInt("Haptics", enabled); }

std::string PlayerPreferencesManager::Locale() const { return DevicePreferences().GetString("Locale", "en-US"); }
void PlayerPreferencesManager::SetLocale(const std::string& code) {
    const std::string old = Locale();
    DevicePreferences().SetString("Locale", code);
    SetEngineLocale(code.empty() ? "en-US" : code);
    UpdateAppIconBasedOnLocale(code, old);
}
bool PlayerPreferencesManager::HasLocaleSet() const { return !DevicePreferences().GetString("Locale").empty(); }

bool PlayerPreferencesManager::BatteryConserveEnabled() const {
    return DevicePreferences().GetInt("ConserveBattery") > 0;
}
void PlayerPreferencesManager::SetBatteryConserveEnabled(bool enabled) {
    DevicePreferences().SetInt("ConserveBattery", enabled);
    SetTargetFrameRate(enabled);
}

std::string ChosenLocale() {
    const std::string locale = ServiceLocator::Preferences ? ServiceLocator::Preferences->Locale() : "";
    return locale.empty() ? "en-US" : locale;
}

void PlayerPreferencesManager::Save() { DevicePreferences().Save(); }

bool PlayerPreferencesManager::SetEngineLocale(const std::string& code) {
    UErrorCode status = U_ZERO_ERROR;
    const auto locale = icu::Locale::forLanguageTag(code, status);
    if (U_FAILURE(status) || !*locale.getISO3Language()) {
        logger.Error("The text engine does not know the language {}", code);
        return false;
    }
    platform::SetTextLanguage(code);
    SetFormatLanguage(code);
    return true;
}

void SetTargetFrameRate(bool conserve) {
    auto& host = platform::Devices::Get().host;
    const bool hasFastDisplay = host.Facts().model == "iPad8,8";
    host.SetTargetFrameRate((conserve ? 30 : 60) * (hasFastDisplay ? 2 : 1));
}

} // namespace client
