#include "lobby/rate_app/RateAppManager.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "lobby/rate_app/RateAppSoftPromptDialog.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "platform/devices/SystemServices.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/Features.h"
#include "ui/places/ForcedPresentations.h"

namespace client {

using platform::Task;

namespace {

/// Flag that is set to Environment::RateAppVersion() + 1 when the player gives five stars. The game then does not ask
/// again until that version is increased.
constexpr const char* ratedVersionFlag = "has_done_rate_app_prompt";
constexpr auto cooldown = std::chrono::days(14);

const game::ForcedPresentationState* LastPrompt() {
    const auto& presentations = GameState::Player->record.forced_presentations();
    const auto found = presentations.find(game::KnownETs::FeatureRateApp);
    return found == presentations.end() ? nullptr : &found->second;
}

Task<> RequestStoreReview() {
    const auto reviewRequest = co_await platform::Devices::Get().systemServices.AskForReview();
    if (!reviewRequest) logger.Error("Android Review Flow failed, error={}", reviewRequest.error().message);
}

} // namespace

void RegisterRateApp(Features& features) {
    features.Layout<RateAppSoftPromptDialog>(RateAppSoftPromptDialog::Asset);
    game::FeatureHooks::MayAskForFirstRating = [] {
        const auto& rating = ServiceLocator::RateApp;
        return rating && !rating->HasShownOnce() && rating->CanShow();
    };
    game::FeatureHooks::AskForRating = [](bool force) -> Task<void> {
        if (ServiceLocator::RateApp) co_await ServiceLocator::RateApp->PromptForRating(force);
    };
}

bool RateAppManager::HasShownOnce() const { return LastPrompt() != nullptr; }

bool RateAppManager::CanShow() const {
    if (GetFlag(*GameState::Player, ratedVersionFlag, -1) >= Environment::RateAppVersion() + 1) return false;
    const auto* last = LastPrompt();
    if (!last || !last->has_last_forced_interstitial()) return true;
    return GameTime::Now() - game::ToTime(last->last_forced_interstitial()) >= cooldown;
}

Task<RateAppResult> RateAppManager::PromptForRating(bool force) {
    if (!force && !CanShow()) co_return RateAppResult::DidNotPrompt;
    platform::WrapErrors(Enqueue(game::CreateRecordForcedInterstitialViewedCommand(*GameState::Player, "RateApp",
                                                                                   game::KnownETs::FeatureRateApp)));
    if (!co_await softPrompt()) co_return RateAppResult::SoftSkip;
    co_await Enqueue(game::CreateSetFlagCommand(ratedVersionFlag, Environment::RateAppVersion() + 1));
    NativePromptForRating();
    co_return RateAppResult::SoftAccept;
}

void RateAppManager::NativePromptForRating() { platform::WrapErrors(RequestStoreReview()); }

} // namespace client
