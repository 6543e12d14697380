#include "ads/videos/AdMediationManager.h"
#include "ads/videos/RewardedVideo.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "economy/store/PurchaseCommand.h"
#include "game/boot/AccountDeletedDialog.h"
#include "game/boot/PanicPopup.h"
#include "game/boot/SignInAgainDialog.h"
#include "game/boot/TwoGamesDialog.h"
#include "game/MainGame.h"
#include "simulation/LastAction.h"
#include "state/experiments/ExperimentManager.h"
#include "state/ISimulationManager.h"
#include "state/LivePlayer.h"
#include "state/TrustedGains.h"
#include "ui/Loc.h"
#include "ui/Sample.h"

namespace client {
namespace {

void ShowDiskFull() {
    MainGame::Instance->PanicPopup->Show({Loc::alize(game::System, "disk_full_header"),
                                          Loc::alize(game::System, "disk_full_body"),
                                          Loc::alize(game::System, "disk_full_body")});
}

/// Shows the ad that players see when they return to the game after a minute.
platform::Task<void> ShowAppOpenAd() {
    SimulateAds();
    WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand({{"app_open_ads", 1}})));
    ServiceLocator::Ads->OnPlayerExperimentsLoaded();
    co_await platform::Wait(std::chrono::seconds(1));
    MainGame::Instance->SimulateSuspension(platform::Seconds(60));
    co_await platform::Wait(std::chrono::seconds(1));
}

platform::Task<bool> AskWhichGame() {
    game::Player here = GameState::Player->record, elsewhere = here;
    const auto recordAction = [](game::Player& player, auto command, std::chrono::hours ago) {
        game::PlayerCommand playerCommand = game::Command(std::move(command));
        *playerCommand.mutable_header()->mutable_created_on() = game::ToTimestamp(GameTime::Now() - ago);
        game::RecordAction(player, playerCommand);
    };
    recordAction(here, game::SoloGamePlayCommand(), std::chrono::hours(3));
    recordAction(elsewhere, game::LogTurnTakenCommand(), std::chrono::hours(27));
    game::RecordGain(elsewhere,
                     game::CreateApplyTrustedPurchaseCommand(game::KnownETs::IapBuildYourBundle, "of today"));
    here.mutable_solo_game_state()->mutable_meta_state()->set_current_month_stars(36);
    (*here.mutable_wallet())[game::KnownETs::Coins] = 1315;
    (*here.mutable_wallet())[game::KnownETs::ResourceGems] = 12;
    (*here.mutable_level_state())[game::KnownETs::FeaturePlayerLevel].set_level_index(11);
    (*elsewhere.mutable_wallet())[game::KnownETs::Coins] = 400;
    (*elsewhere.mutable_wallet())[game::KnownETs::ResourceGems] = 99;
    (*elsewhere.mutable_level_state())[game::KnownETs::FeaturePlayerLevel].set_level_index(12);
    return TwoGamesDialog::Ask(here, elsewhere, TwoGamesDialog::OfGuestAndAccount);
}

const Samples bootSamples("boot", {{"PanicPopup", &ShowDiskFull},
                                   {"AppOpenAd", &ShowAppOpenAd},
                                   {"TwoGamesDialog", &AskWhichGame},
                                   {"SignInAgainDialog", [] { SignInAgainDialog::Display("anna@example.org", true); }},
                                   {"AccountDeletedDialog", [] { AccountDeletedDialog::Display(); }}});

} // namespace
} // namespace client
