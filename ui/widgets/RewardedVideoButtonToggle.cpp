#include "ui/widgets/RewardedVideoButtonToggle.h"

#include "analytics/Stats.h"
#include "state/FeatureHooks.h"
#include "ui/dialogs/AlertDialog.h"
#include "ui/Loc.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void RewardedVideoButtonToggle::Describe(platform::Description& d) {
    d.Optional<&RewardedVideoButtonToggle::ready, &RewardedVideoButtonToggle::notReady,
               &RewardedVideoButtonToggle::OnClickUnavailable>();
}

void RewardedVideoButtonToggle::OnFrame() {
    if (platform::MainLoop::Get().RealTime() >= nextUpdate) UpdateNow();
}

void RewardedVideoButtonToggle::UpdateNow() { Show(game::FeatureHooks::IsRewardedVideoAvailable()); }

void RewardedVideoButtonToggle::Show(bool isReady) {
    nextUpdate = platform::MainLoop::Get().RealTime() + platform::Seconds(.5);
    SafeSetActive(ready, isReady);
    SafeSetActive(notReady, !isReady);
}

void RewardedVideoButtonToggle::OnClickUnavailable() {
    Stats::Count(StatsAction::rewarded_not_ready_to_show);
    WrapErrors(AlertDialog::Display(Loc::alize("rv_not_available_header"), Loc::alize("rv_not_available_body")));
}

} // namespace client
