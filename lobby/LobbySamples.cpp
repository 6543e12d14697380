#include "app/GameState.h"
#include "content/KnownETs.h"
#include "lobby/feature_unlock/FeatureUnlockedDialog.h"
#include "lobby/help/FaqDialog.h"
#include "lobby/rate_app/RateAppSoftPromptDialog.h"
#include "lobby/settings/DeleteAccountDialog.h"
#include "lobby/settings/SettingsDialog.h"
#include "lobby/welcome_back/WelcomeBackPackDialog.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/PlayerLifecycle.h"
#include "ui/Sample.h"

namespace client {
namespace {

void ShowUnlockedFeature() {
    const int etid = game::KnownETs::FeatureWordly;
    const auto* feature = game::FindComponent<game::FeatureComponent>(*GameState::Player, etid);
    FeatureUnlockedDialog::Display(etid, feature->feature_unlocked_prompts(0));
}

platform::Task<void> ShowWelcomeBackPack() {
    GameState::Player->record.set_turns_completed(20);
    (*GameState::Player->record.mutable_flags())[game::longAbsenceFlag] = 31;
    co_await Enqueue(game::CreateSetExperimentOverridesCommand({{"welcome_back_pack", 1}}));
    co_await WelcomeBackPackDialog::TryDisplay();
}

const Samples lobbySamples("lobby", {
                                        {"DeleteAccountDialog", [] { return DeleteAccountDialog::Display(); }},
                                        {"FaqDialog", [] { FaqDialog::Display(FaqDialog::RootPage); }},
                                        {"FaqDialog-list", [] { FaqDialog::Display(0); }},
                                        {"FeatureUnlockedDialog", &ShowUnlockedFeature},
                                        {"RateAppSoftPromptDialog", [] { return RateAppSoftPromptDialog::Display(); }},
                                        {"SettingsDialog", [] { return SettingsDialog::Display(); }},
                                        {"WelcomeBackPackDialog", &ShowWelcomeBackPack},
                                    });

} // namespace
} // namespace client
