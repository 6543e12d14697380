#include "modes/race/RaceModeCarouselItem.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "app/util/TimeFormat.h"
#include "modes/race/RaceModeDialog.h"
#include "ui/Loc.h"
#include "ui/UIUtils.h"

namespace client {

using namespace std::chrono_literals;

void RaceModeCarouselItem::Describe(platform::Description& d) {
    using Card = RaceModeCarouselItem;
    d.Bind<&Card::stateSwitch, &Card::nameText, &Card::rankLabel, &Card::scoreLabel, &Card::timerLabel, &Card::prizes,
           &Card::OnClicked>();
}

void RaceModeCarouselItem::OnEnabled() { Setup(); }

void RaceModeCarouselItem::OnFrame() {
    if (platform::MainLoop::Get().RealTime() - lastTick >= platform::Seconds(1s)) Setup();
}

void RaceModeCarouselItem::Setup() {
    lastTick = platform::MainLoop::Get().RealTime();
    const auto standing = GameState::Player ? RaceModeManager::Standing() : game::RaceStanding();
    if (!standing.Config) return;
    stateSwitch->SetState(standing.HasReward() ? "claim" : RaceStateName(standing));
    nameText->SetText(Loc::alize(RaceModeManager::PresentationOf(*standing.Config).name()));
    rankLabel->SetText(RacePlaceText(standing));
    scoreLabel->SetText(RaceScoreText(standing));
    timerLabel->SetText(standing.Round == game::RacePhase::Active ? FormatTimeLeft(standing.EndsAt - GameTime::Now(), 2)
                                                                  : "");
    RacePrize::ShowAll(prizes, standing);
}

void RaceModeCarouselItem::OnClicked() { WrapErrors(RaceModeDialog::Display("carousel")); }

} // namespace client
