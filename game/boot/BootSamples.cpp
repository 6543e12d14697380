#include "ads/videos/AdMediationManager.h"
#include "ads/videos/RewardedVideo.h"
#include "app/ServiceLocator.h"
#include "game/boot/PanicPopup.h"
#include "game/MainGame.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "ui/Loc.h"
#include "ui/Sample.h"

namespace client {
namespace {

void ShowDiskFull() {
    MainGame::Instance->PanicPopup->Show({Loc::alize(game::System, "disk_full_header"),
                                          Loc::alize(game::System, "disk_full_body"),
                                          Loc::alize(game::System, "disk_full_body")});
}

/// For a player of an experiment who was away for a minute.
platform::Task<void> ShowAppOpenAd() {
    ShowAdPlates();
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"app_open_ads", 1}})));
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    co_await platform::Wait(std::chrono::seconds(1));
    MainGame::Instance->PretendSuspension(platform::Seconds(60));
    co_await platform::Wait(std::chrono::seconds(1));
}

const Samples samples("boot", {{"PanicPopup", &ShowDiskFull}, {"AppOpenAd", &ShowAppOpenAd}});

} // namespace
} // namespace client
