#include "modes/solo/SoloInterstitials.h"

#include "ads/planner/InterstitialDecision.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Tween.h"
#include "state/experiments/ExperimentManager.h"
#include "state/FeatureHooks.h"
#include "state/Tuning.h"

namespace client {

using game::FeatureHooks;
using platform::Task;
using namespace std::chrono_literals;

namespace {

constexpr auto warningTime = 5s, minDelay = 30s;

/// Whether an ad may be shown in the solo mode now.
bool AreInterstitialsAllowed() { return GetModeInterstitial("solo_mode").has_value(); }

std::optional<platform::Time> LastForcedAdTime() {
    const auto& record = GameState::Player->record;
    if (!record.has_ads_last_forced_timestamp()) return std::nullopt;
    return game::ToTime(record.ads_last_forced_timestamp());
}

} // namespace

void SoloInterstitials::Describe(platform::Description& d) {
    d.Bind<&SoloInterstitials::InterstitialSwitch, &SoloInterstitials::InterstitialSlider>();
}

void SoloInterstitials::Init(PlayClock& newClock, std::function<bool()> newIsComplete) {
    platform::Object* const taskOwners[] = {this};
    CancelTasks(taskOwners);
    clock = &newClock;
    isComplete = std::move(newIsComplete);
    InterstitialSwitch->SetState("header");
    InterstitialSlider->SetValue(0);
    interstitialAt.reset();
}

void SoloInterstitials::SetNextAdTime() {
    interstitialAt.reset();
    if (isComplete()) return;
    const std::chrono::seconds interval(FeatureHooks::InterstitialInterval());
    if (interval < 1s) return;
    const auto now = GameTime::Now();
    interstitialAt = std::max(LastForcedAdTime().value_or(now) + interval, now + minDelay);
}

void SoloInterstitials::OnUpdate() {
    if (interstitialAt && !isInterstitialFlowActive && *interstitialAt - GameTime::Now() <= warningTime &&
        GetExperimentVariant(ExperimentNames::NoItt01) <= 0 && !IsInVideoCooldown() && AreInterstitialsAllowed())
        WrapErrors(StartInterstitialFlow());
}

Task<void> SoloInterstitials::StartInterstitialFlow() {
    const ReentrancyGuard guard(isInterstitialFlowActive);
    if (!guard || isComplete()) co_return;
    InterstitialSwitch->SetState("ad");
    platform::TweenValue(
        *InterstitialSlider, [this] { return InterstitialSlider->Value(); },
        [this](float value) { InterstitialSlider->SetValue(value); }, 1.f, {warningTime, platform::Ease::OutQuart});
    co_await platform::Wait(warningTime);
    if (node->IsActiveInTree() && !isComplete()) {
        const PlayClock::ScopedStop watching(*clock, PlayClock::Ad);
        co_await FeatureHooks::ShowInterstitial("solo_mode");
    }
    InterstitialSwitch->SetState("header");
    InterstitialSlider->SetValue(0);
    SetNextAdTime();
}

bool SoloInterstitials::ShouldEndGameITT() {
    if (!AreInterstitialsAllowed()) return false;
    const auto last = LastForcedAdTime();
    const std::chrono::seconds cooldown(game::Tuning(*GameState::Player).solo_tuning().end_game_itt_seconds_cooldown());
    return !last || GameTime::Now() - *last >= cooldown;
}

} // namespace client
