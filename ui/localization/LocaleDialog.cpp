#include "ui/localization/LocaleDialog.h"

#include "app/PlayerPreferencesManager.h"
#include "app/Restart.h"
#include "app/ServiceLocator.h"
#include "state/FeatureHooks.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/dialogs/ConfirmDialog.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/localization/CountryList.h"
#include "ui/localization/LanguageCommands.h"
#include "ui/localization/LanguageNames.h"
#include "ui/localization/LocalizationManager.h"

namespace client {

using platform::Task;

Task<void> ChangeLanguage(std::string locale) {
    const auto preferences = ServiceLocator::Preferences;
    const std::string oldLocale = preferences->Locale();
    std::exception_ptr failure;
    try {
        preferences->SetLocale(locale);
        // The names of push notification topics contain the language, so leave the topics of the old language.
        co_await game::FeatureHooks::UnsubscribeFromTopics();
        co_await ServiceLocator::LocalizationManager->Init();
        preferences->Save();
        if (ServiceLocator::SimulationManager) co_await Enqueue(game::CreateLanguageChangedCommand());
    } catch (...) {
        failure = std::current_exception();
    }
    if (failure) {
        preferences->SetLocale(oldLocale);
        std::rethrow_exception(failure);
    }
}

// --- A language

void LocaleDialogCellItem::Describe(platform::Description& d) {
    d.Bind<&LocaleDialogCellItem::TextLabel, &LocaleDialogCellItem::FlagImage, &LocaleDialogCellItem::Selected,
           &LocaleDialogCellItem::OnButtonPressed>();
}

void LocaleDialogCellItem::OnNewDataReceived() {
    const auto& data = DataAs<LocaleDialogCellData>();
    TextLabel->SetText(data.LocaleDisplayString);
    FlagImage->sprite = data.countryIcon;
    FlagImage->SetEnabled(bool(data.countryIcon));
    Selected->SetActive(data.Selected);
}

void LocaleDialogCellItem::OnButtonPressed() {
    const auto& data = DataAs<LocaleDialogCellData>();
    data.LocaleDialog->OnLocaleClicked(data);
}

// --- The dialog

void LocaleDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&LocaleDialog::View, &LocaleDialog::SaveButton, &LocaleDialog::boardsNote, &LocaleDialog::OnSaveClicked>();
}

Task<bool> LocaleDialog::Display(bool needsConfirmation) {
    return ShowForAnswer<bool>("UI/Dialogs/LocaleDialog", needsConfirmation);
}

void LocaleDialog::Show() {
    answer = true;
    selectedLocale = ServiceLocator::Preferences->Locale();
    View->Init();
    Setup();
}

void LocaleDialog::Setup() {
    GridItems cells;
    for (const std::string& locale : ServiceLocator::LocalizationManager->GetSupportedLocales()) {
        auto cell = std::make_shared<LocaleDialogCellData>();
        cell->LocaleCode = locale;
        cell->LocaleDisplayString = GetLocaleNameInNativeLanguage(locale);
        cell->LocaleDialog = *this;
        cell->countryIcon = FindFlag(locale == "en-US" ? "us" : locale);
        cell->Selected = locale == selectedLocale;
        cells.push_back(std::move(cell));
    }
    View->Populate(std::move(cells));
    // The note says that the boards are always in English. It is shown in the selected language, since the player may
    // not understand the current one.
    auto& note = boardsNotes[selectedLocale];
    if (note.empty())
        note =
            EditorLocalizationManager(selectedLocale).Localize({.sheet = game::Embedded, .key = "localedialog_boards"});
    boardsNote->SetText(note);
    UpdateSaveButton();
}

void LocaleDialog::OnLocaleClicked(const LocaleDialogCellData& cell) {
    selectedLocale = cell.LocaleCode;
    Setup();
}

void LocaleDialog::UpdateSaveButton() {
    SaveButton->interactable = ServiceLocator::Preferences->Locale() != selectedLocale;
}

void LocaleDialog::OnSaveClicked() { platform::WrapErrors(BeginSave()); }

Task<bool> LocaleDialog::Confirm() {
    const auto name = [](const std::string& locale) { return GetLocaleNameInNativeLanguage(locale); };
    return ConfirmDialog::Display(ConfirmDisposition::Neutral,
                                  Loc::alize(game::General, "createaccountview_alert_change_langauge_header"),
                                  Loc::alize(game::General, "createaccountview_alert_change_langauge_body",
                                             {{"language_from", name(ServiceLocator::Preferences->Locale())},
                                              {"language_to", name(selectedLocale)}}),
                                  Loc::alize(game::General, "confirm_set_locale_confirm"));
}

platform::DetachedTask<void> LocaleDialog::BeginSave() {
    if (GetSubject<bool>() && !co_await Confirm()) {
        if (!node) co_return;
        selectedLocale = ServiceLocator::Preferences->Locale();
        co_return Setup();
    }
    std::exception_ptr failure;
    try {
        co_await WithLoadingScreen(ChangeLanguage(selectedLocale),
                                   Loc::alize(game::General, "guild_edit_loading_screen"));
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) co_return RestartGame();
    platform::WrapErrors(AlertDialog::DisplayFailure(Loc::alize(game::General, "alert_generic_error_header"),
                                                     Loc::alize(game::General, "change_language_failed")));
    std::rethrow_exception(failure);
}

} // namespace client
