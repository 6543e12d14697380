#include "lobby/settings/SettingsDialog.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/logging/Trace.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/util/ApplicationVersion.h"
#include "app/util/Culture.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticsManager.h"
#include "lobby/home/PlayerPicture.h"
#include "platform/widgets/ScrollView.h"
#include "services/identity/UserAccountManager.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/LivePlayer.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void SettingsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SettingsDialog::Lines>();
}

/// The scroll position when the player last tapped a row that leads to another dialog.
static platform::Vec2 savedScrollPosition;

platform::Task<bool> SettingsDialog::Display(bool isBack) {
    auto parameters = std::make_shared<SubjectDialogParams<bool, platform::Vec2>>();
    if (isBack) parameters->subject = savedScrollPosition;
    parameters->AssetName = "UI/Dialogs/SettingsDialog";
    if (GetExperimentVariant(ExperimentNames::FaqRedesign) > 0) parameters->AssetName += "V2";
    return ShowForAnswer(std::move(parameters));
}

void SettingsDialog::Show() {
    Trace::Log("Opened Settings Dialog");
    for (const HomeEntry* entry : HomeEntries::Get().FindAllVisible<SettingsRow>()) {
        const platform::Node* row = platform::Assets::Get().Create(entry->layout, Lines.Get());
        auto* view = row && entry->button ? row->Get<HomeButtonView>() : nullptr;
        if (!view) continue;
        view->Init(entry->button);
        view->onTapped = [this](const HomeButton& button) { OnRowTapped(button); };
    }
    Lines->GetUpwards<platform::ScrollView>()->SetContentPosition(GetSubject<platform::Vec2>());
}

void SettingsDialog::OnRowTapped(const HomeButton& button) {
    const auto open = button.open; // copied, because closing the dialog destroys the row
    savedScrollPosition = Lines->GetUpwards<platform::ScrollView>()->ContentPosition();
    if (button.settings == HomeButton::Settings::CloseFirst) Close();
    open();
}

void SettingsDialog::Close() {
    ServiceLocator::Preferences->Save();
    answer = true;
    AnswerDialog::Close();
}

// --- The player's profile

void SettingsProfile::Describe(platform::Description& d) {
    d.Bind<&SettingsProfile::OnProfileClicked>();
    d.Optional<&SettingsProfile::ScreenName, &SettingsProfile::ScoreText, &SettingsProfile::PlayerIdLabel,
               &SettingsProfile::AppVersionLabel, &SettingsProfile::ExistingAccountText,
               &SettingsProfile::ExistingAccountPanel, &SettingsProfile::PlayerProfilePic>();
}

void SettingsProfile::OnEnabled() {
    if (!GameState::Player) return;
    const game::Player& player = GameState::Player->record;
    const auto& social = ServiceLocator::Social;
    const std::string name = social ? social->Me().ScreenName : "";
    SafeSetText(ScreenName, name.empty() ? Loc::alize("settings_guest") : name);
    if (ScreenName) ScreenName->UseCosmeticName(CosmeticsManager::UsingCosmeticNameEtid());
    SafeSetText(ScoreText, game::General, "settings_score", {{"score", FormatNumber(player.my_elo())}});
    SafeSetText(PlayerIdLabel, game::General, "settings_player_id", {{"id", std::to_string(player.id())}});
    SafeSetText(
        AppVersionLabel, game::General, "settings_version",
        {{"version", game::ToVersionString(Environment::Current->AppVersion.value_or(game::ApplicationVersion()))}});
    const auto& accounts = ServiceLocator::UserAccountManager;
    const bool isConnected =
        accounts && accounts->ActiveAccount() && accounts->ActiveAccount()->HasActiveNonDeviceCredential();
    SafeSetActive(ExistingAccountPanel, isConnected);
    if (isConnected) SafeSetText(ExistingAccountText, accounts->ActiveAccount()->GetActiveAccountDescriptionText());
    if (PlayerProfilePic) WrapErrors(ShowMyPicture(PlayerProfilePic));
}

void SettingsProfile::OnProfileClicked() {
    HomeEntries::Get().OpenFeature(game::KnownETs::FeaturePlayerProfile, "settings");
}

} // namespace client
