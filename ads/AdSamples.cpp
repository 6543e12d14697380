#include "ads/videos/AdPlateDialog.h"
#include "app/ServiceLocator.h"
#include "lobby/home/LobbyScene.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/UniversalGameConfiguration.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {

namespace {

/// For a player of a group that has it from the start.
platform::Task<void> ShowBanner() {
    ServiceLocator::UniversalGameConfiguration->Init("{}");
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"universal_game_configuration", 1}})));
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await platform::Wait(std::chrono::seconds(1));
}

platform::Task<void> ShowBannerOnBoard() {
    co_await ShowBanner();
    co_await dynamic_cast<LobbyScene&>(*ServiceLocator::UI->ActiveScene()).PlayNewMatch("sample");
}

const Samples samples("ads", {{"AdPlateDialog", &AdPlateDialog::Display},
                              {"MainAdBanner", &ShowBanner},
                              {"MainAdBannerOnBoard", &ShowBannerOnBoard}});

} // namespace

} // namespace client
