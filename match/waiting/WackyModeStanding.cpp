#include "match/waiting/WackyModeStanding.h"

#include "app/TimeManager.h"
#include "match/rules/WackyMode.h"
#include "social/ranking/EventLeaderboardWidget.h"
#include "ui/Loc.h"

namespace client {

void WackyModeStanding::Describe(platform::Description& d) {
    d.Bind<&WackyModeStanding::wackyModeLeaderboard, &WackyModeStanding::wackyModeStateSwitch,
           &WackyModeStanding::wackyModeOverText>();
}

void WackyModeStanding::Setup(const Match& match) {
    activeWackyModeEvent.reset();
    node->SetActive(match.IsWackyMode());
    if (!match.IsWackyMode()) return;
    format = match.FormatName;
    const auto* active = WackyMode::GetActiveMatchConfig();
    if (active && active->match_format() == format) activeWackyModeEvent = WackyMode::GetActiveEventInstance();
    wackyModeStateSwitch->SetState(activeWackyModeEvent ? "active" : "ended");
    wackyModeLeaderboard->Setup(activeWackyModeEvent);
    const auto* mode = WackyMode::GetMatchConfigByFormat(format);
    wackyModeOverText->SetText(
        Loc::alize("wacky_event_over", {{"event_name", mode ? Loc::alize(mode->name()) : format}}));
}

bool WackyModeStanding::PollEnd() {
    if (!activeWackyModeEvent || GameTime::Now() < activeWackyModeEvent->EndsOn) return false;
    activeWackyModeEvent.reset();
    return true;
}

} // namespace client
