// Registers the general settings. Features register their own.
#include "analytics/consent/ComplianceManager.h"
#include "app/GameState.h"
#include "app/HapticsManager.h"
#include "app/logging/Trace.h"
#include "app/net/ServiceAccess.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "lobby/settings/DeleteAccountDialog.h"
#include "lobby/settings/SettingsDialog.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "services/identity/UserAccountManager.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/localization/LanguageNames.h"
#include "ui/localization/LocaleDialog.h"
#include "ui/SupportEmail.h"

namespace client {

namespace {

PlayerPreferencesManager& Preferences() { return *ServiceLocator::Preferences; }

bool IsSoundOn() { return Preferences().SoundVolume() > 0; }
/// Mutes both sounds and music, or restores their volumes.
void ToggleSound() {
    static float soundVolume = 1, musicVolume = 1; // the volumes before they were muted
    const bool isOn = IsSoundOn();
    Trace::Log(isOn ? "Toggled SFX Off" : "Toggled SFX On");
    if (isOn) {
        soundVolume = Preferences().SoundVolume();
        musicVolume = Preferences().MusicVolume();
    }
    Preferences().SetSoundVolume(isOn ? 0 : soundVolume);
    Preferences().SetMusicVolume(isOn ? 0 : musicVolume);
}

void ToggleHaptics() {
    const bool isOn = Preferences().HapticsEnabled();
    Trace::Log(isOn ? "Toggled Haptics Off" : "Toggled Haptics On");
    Preferences().SetHapticsEnabled(true);
    PlayExpression(isOn ? HapticsExpression::NotificationFailure : HapticsExpression::NotificationSuccess);
    Preferences().SetHapticsEnabled(!isOn);
}

/// Turns the battery saver on or off. Explains it the first time.
void ToggleBatterySaver() {
    constexpr const char* flag = "has_seen_fps_tutorial";
    if (!game::CheckFlag(*GameState::Player, flag)) {
        WrapErrors(AlertDialog::Display(Loc::alize("low_power_header"), Loc::alize("low_power_body")));
        WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
    }
    Preferences().SetBatteryConserveEnabled(!Preferences().BatteryConserveEnabled());
}

bool HasWebsite() { return !SiteOfService().empty(); }
std::function<void()> MakePageOpener(const char* path) {
    return [path] { platform::Devices::Get().systemServices.OpenUrl(SiteOfService() + path); };
}

bool HasAccount() { return ServiceLocator::UserAccountManager && ServiceLocator::UserAccountManager->ActiveAccount(); }

} // namespace

void RegisterSettings(Features& features) {
    features.Layout<SettingsDialog>("UI/Dialogs/SettingsDialog");
    features.Layout<SettingsDialog>("UI/Dialogs/SettingsDialogV2");
    features.Layout<HomeButtonView>("UI/Lobby/SettingsLine");

    features.Layout<DeleteAccountDialog>("UI/Dialogs/DeleteAccountDialog");

    constexpr auto staysOpen = HomeButton::Settings::StayOpen;
    HomeEntries& home = HomeEntries::Get();
    home.AddDestination(game::KnownETs::FeatureSettingsMenu,
                        [](const std::string& from) { WrapErrors(SettingsDialog::Display(from == "faq")); });
    home.AddEntry<SettingsProfile>(SettingsRow::Profile, "UI/Lobby/SettingsProfile");
    home.AddButton(SettingsRow::Language,
                   {.icon = "Art/Icons/Globe",
                    .textKey = "settings_language",
                    .open = [] { WrapErrors(LocaleDialog::Display()); },
                    .isVisible = [] { return Feature::IsUnlocked(game::KnownETs::FeatureLocalization); },
                    .value = [] { return GetLocaleNameInNativeLanguage(Preferences().Locale()); },
                    .settings = staysOpen});
    home.AddButton(SettingsRow::Sound,
                   {.icon = "Art/Icons/Sound", .textKey = "settings_sound", .open = &ToggleSound, .isOn = &IsSoundOn});
    home.AddButton(SettingsRow::Haptics,
                   {.icon = "Art/Icons/Vibration", .textKey = "settings_haptics", .open = &ToggleHaptics, .isOn = [] {
                        return Preferences().HapticsEnabled();
                    }});
    home.AddButton(SettingsRow::Battery, {.icon = "Art/Icons/Battery",
                                          .textKey = "settings_battery",
                                          .open = &ToggleBatterySaver,
                                          .isOn = [] { return Preferences().BatteryConserveEnabled(); }});
    home.AddButton(SettingsRow::Contact, {.icon = "Art/Icons/Mail",
                                          .textKey = "settings_contact",
                                          .open = [] { WrapErrors(SupportEmail::Prompt()); },
                                          .settings = staysOpen});
    home.AddButton(SettingsRow::Privacy,
                   {.icon = "Art/Icons/Lock",
                    .textKey = "settings_privacy",
                    .open = [] { WrapErrors(ServiceLocator::Compliance->OnPrivacySettingsClicked()); },
                    .isVisible =
                        [] {
                            return ServiceLocator::Compliance &&
                                   ServiceLocator::Compliance->ShouldShowPrivacySettingsButton();
                        }});
    home.AddButton(SettingsRow::Terms, {.icon = "Art/Icons/Page",
                                        .textKey = "settings_terms",
                                        .open = MakePageOpener("/terms-of-use"),
                                        .isVisible = &HasWebsite,
                                        .settings = staysOpen});
    home.AddButton(SettingsRow::PrivacyPolicy, {.icon = "Art/Icons/Page",
                                                .textKey = "settings_privacy_policy",
                                                .open = MakePageOpener("/privacy-policy"),
                                                .isVisible = &HasWebsite,
                                                .settings = staysOpen});
    home.AddButton(SettingsRow::DeleteAccount, {.icon = "Art/Icons/Trash",
                                                .textKey = "settings_delete_account",
                                                .open = [] { WrapErrors(DeleteAccountDialog::BeginDeleteAccount()); },
                                                .isVisible = &HasAccount,
                                                .settings = staysOpen});
}

} // namespace client
