#include "lobby/help/Help.h"
#include "lobby/help/FaqDialog.h"
#include "lobby/help/HowToPlayHUDButton.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/places/HomeEntries.h"

namespace client {

void HowToPlayHUDButton::OnClicked() { FaqDialog::Display(0); }

void RegisterHelp(Features& features) {
    features.Layout<FaqDialog>("UI/Dialogs/FaqDialog");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<HowToPlayHUDButton>(HomeReminder::HowToPlay, "UI/Lobby/HowToPlayHUDButton",
                                      [] { return GetExperimentVariant(ExperimentNames::HotToPlayBtn) > 0; });
    home.AddButton(SettingsRow::Help, {.icon = "Art/Icons/Info", .textKey = "settings_help", .open = [] {
                                           FaqDialog::Display(FaqDialog::RootPage);
                                       }});
}

} // namespace client
