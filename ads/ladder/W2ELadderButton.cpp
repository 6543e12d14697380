#include "ads/ladder/W2ELadderButton.h"

#include "ads/ladder/AdLadder.h"
#include "ads/ladder/AdLadderDialog.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"

namespace client {

void W2ELadderButton::Describe(platform::Description& d) {
    d.Bind<&W2ELadderButton::InactiveState, &W2ELadderButton::ActiveState, &W2ELadderButton::BadgeState,
           &W2ELadderButton::TimeRemainingLabel, &W2ELadderButton::OnClick>();
}

void W2ELadderButton::OnFrame() {
    const auto now = platform::MainLoop::Get().RealTime();
    if (now < nextUpdate || !GameState::Player) return;
    nextUpdate = now + platform::Seconds(.25);
    Refresh();
}

void W2ELadderButton::Refresh() {
    const auto step = game::GetAdLadderStep(*GameState::Player, KnownETs::FeatureW2ELadder, GameTime::Now());
    const bool hasNextStep = step.Next || !step.ResetTime;
    const bool hadNextStep = ActiveState->IsActive();
    ActiveState->SetActive(hasNextStep);
    InactiveState->SetActive(!hasNextStep);
    BadgeState->SetActive(hasNextStep && IsAdLadderUnvisited());
    if (!hasNextStep && (hadNextStep || !TimeRemainingLabel->IsLive()))
        TimeRemainingLabel->Show({.End = *step.ResetTime, .Format = &TimeLeftLabel::TwoParts});
}

void W2ELadderButton::OnClick() { WrapErrors(AdLadderDialog::Display(KnownETs::FeatureW2ELadder)); }

} // namespace client
