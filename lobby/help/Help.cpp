#include "content/KnownETs.h"
#include "lobby/help/FaqDialog.h"
#include "lobby/help/HowToPlayHUDButton.h"
#include "lobby/help/ShareDialog.h"
#include "lobby/HomeEntries.h"
#include "state/experiments/ExperimentManager.h"

namespace client {

void HowToPlayHUDButton::OnClicked() { FaqDialog::Display(0); }

void RegisterHelp(Features& features) {
    features.Layout<FaqDialog>("UI/Dialogs/FaqDialog");
    features.Layout<ShareDialog>("UI/Dialogs/ShareDialog");
    HomeEntries& home = HomeEntries::Get();
    home.Show<HowToPlayHUDButton>(HomePill::HowToPlay, "UI/Lobby/HowToPlayHUDButton",
                                  [] { return GetExperimentVariant("hot_to_play_btn") > 0; });
    home.Button(SettingsRow::Help, {.icon = "Art/Icons/Info", .textKey = "settings_help", .open = [] {
                                        FaqDialog::Display(FaqDialog::FromSettings);
                                    }});
}

} // namespace client
